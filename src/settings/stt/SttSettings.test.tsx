/*
 * Checks the speech tab against a fake core, by the texts on the page and the calls that reach the
 * core. Each test opens the tab with a stored account and may replace single answers. The cases
 * cover loading, saving across visits, a download under way and the notices of the cloud test.
 */
import { act, cleanup, fireEvent, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import type { SpeechConfig } from '../../../common/types/ai/speech';
import { startFakeCore } from '../../api/fakeCore';
import { PAGE_ANSWERS, renderTab } from '../shared/renderTab';
import { SttSettings } from './SttSettings';

/**
 * The account, the language and the switch differ from the form's defaults, so a save built from
 * the defaults instead of the loaded config would not match.
 */
const STORED: SpeechConfig = {
  enabled: true,
  provider: 'volcengine',
  language: 'english',
  volcAppId: 'app',
  volcToken: 'token',
  volcResourceId: 'cluster',
  offline: { ready: false, busy: false },
};

/**
 * The test's own answers are spread last and so replace the usual ones for the same channel.
 */
async function open(answers: Parameters<typeof startFakeCore>[0] = {}) {
  const core = startFakeCore({
    ...PAGE_ANSWERS,
    'stt:get-config': () => ({ success: true, data: STORED }),
    'stt:save-config': () => ({ success: true }),
    ...answers,
  });
  await renderTab(<SttSettings />);
  return core;
}

/**
 * The async act lets the promises that a click sets off settle before the test goes on.
 */
const click = (text: string) => act(async () => void fireEvent.click(screen.getByText(text)));

// In both cases the page has only default values to go by. Saving them on a click would overwrite
// the stored account, so no save may be asked for.
it.each([
  ['has not answered', () => new Promise<never>(() => {})],
  ['has failed', () => ({ success: false, error: 'locked' }) as const],
])('leaves the stored account alone when the load %s', async (_case, load) => {
  const core = await open({ 'stt:get-config': load });
  await click('本机离线');
  expect(core.asked('stt:save-config')).toEqual([]);
});

it('saves what is being typed along with a change of the recogniser', async () => {
  const core = await open();
  fireEvent.change(screen.getByLabelText('App ID'), { target: { value: 'typed' } });
  await click('本机离线');
  expect(core.asked('stt:save-config')).toEqual([[{ ...STORED, provider: 'offline', volcAppId: 'typed' }]]);
});

// The second core still answers with STORED, so 'typed' can only come from what the page kept
// after the refusal. One save must then carry both fields.
it('shows what was refused when its view went, and saves it with what is typed next', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const type = (name: string, value: string) =>
    fireEvent.change(screen.getByLabelText(name), { target: { value } });
  await open({ 'stt:save-config': () => ({ success: false, error: '磁盘已满' }) });
  type('App ID', 'typed');
  // The field was never left, so it is the unmounting that has to set off the save.
  await act(async () => cleanup());
  const core = await open();
  expect(screen.getByLabelText('App ID')).toHaveProperty('value', 'typed');
  type('Access Token', 'too');
  await act(async () => cleanup());
  expect(core.asked('stt:save-config')).toEqual([[{ ...STORED, volcAppId: 'typed', volcToken: 'too' }]]);
});

// `offline` is read anew at each stt:get-config, so the new value is what the next look finds.
// Those looks come a second apart, which the default wait of findByText could miss; hence the
// longer timeout.
it('follows a download that was begun before the tab was left', async () => {
  let offline = { ready: false, busy: true };
  await open({
    'stt:get-config': () => ({ success: true, data: { ...STORED, provider: 'offline', offline } }),
  });
  screen.getByText('准备中…');
  offline = { ready: true, busy: false };
  await screen.findByText('模型已就绪', {}, { timeout: 30_000 });
});

// An empty text is still a success and gets a notice of its own, apart from a failure.
it.each([
  [{ success: true, data: { text: '你好' } }, '识别结果：你好'],
  [{ success: true, data: { text: '' } }, '识别完成，结果为空'],
  [{ success: false, error: 'STT功能未启用' }, '识别失败：STT功能未启用'],
] as const)('tells what the cloud made of a file: %j', async (answer, notice) => {
  await open({
    'system:show-open-dialog': () => ({ canceled: false, filePaths: ['/tmp/a.wav'] }),
    'stt:transcribe': () => answer,
  });
  await click('测试识别');
  screen.getByText(notice);
});
