/*
 * Checks through the whole preview how embedded files are shown: cards for attachments, images and
 * their placeholders, late files, the player's times and the writing down of recordings. Each test
 * starts from Markdown and looks at the elements that come of it. Where the core is needed,
 * startFakeCore answers by channel name and keeps what it was asked, so that the tests can also
 * check what was sent.
 */
import { fireEvent, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { startFakeCore } from '../../../api/fakeCore';
import { decodeAudioUrl } from '../../../utils/media/speechAudio';
import { renderPreview, shownToasts } from '../renderPreview';

// Only the transcription test gives this mock an answer.
vi.mock('../../../utils/media/speechAudio', () => ({ decodeAudioUrl: vi.fn() }));

/**
 * Forty hex digits, the length that a stored name must have for the card to drop it from the
 * label.
 */
const HASH = '0123456789abcdef0123456789abcdef01234567';

beforeEach(() => void vi.spyOn(console, 'error').mockImplementation(() => {}));
// Takes back the ResizeObserver that renderPreview stubs.
afterEach(() => vi.unstubAllGlobals());

// The label wins over the file name. Without a label the hash and its dot are dropped, which
// leaves "pdf". The badge is cut to four letters, so "markdown" gives "MARK", and a name without
// an extension gets the general word.
it.each([
  [`![report.pdf](attachments/${HASH}.pdf)`, 'PDF', 'report.pdf'],
  [`![](attachments/${HASH}.pdf)`, 'PDF', 'pdf'],
  ['![](app://attachments/plan.markdown)', 'MARK', 'plan.markdown'],
  ['![](attachments/LICENSE)', '文件', 'LICENSE'],
])('shows %s as a card', async (markdown, badge, name) => {
  const core = startFakeCore({ 'attachments:open': () => ({ success: false, error: '' }) });
  const card = renderPreview(markdown).find('.markdown-attachment');
  expect([...card.children].map((part) => part.textContent)).toEqual([badge, name]);
  expect(card.title).toBe(`打开 ${name}`);
  fireEvent.click(card);
  await waitFor(() => expect(shownToasts()).toEqual(['打开附件失败：未知原因']));
  // The core is asked with an app address even where the text has a bare path.
  expect(core.asked('attachments:open')[0]?.[0]).toMatch(/^app:\/\/attachments\//);
});

// The attachment doesn't ask the resolver, the missing image ends as a drawn placeholder, and the
// web image keeps its address.
it.each([
  ['images/here.png', '/app/images/here.png'],
  ['attachments/a.png', '/app/attachments/a.png'],
  ['images/gone.png', expect.stringMatching(/^data:image\/svg/)],
  ['https://example.com/a.png', 'https://example.com/a.png'],
])('loads the image %s', async (path, address) => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  startFakeCore({
    'image:get-path': (wanted) =>
      wanted.includes('here') ? { success: true, data: wanted } : { success: false, error: 'gone' },
  });
  const image = renderPreview(`![x](${path})`).find<HTMLImageElement>('img');
  await waitFor(() => expect(image.getAttribute('src')).toEqual(address));
  fireEvent.error(image);
});

it('takes in files that the sync brings later than their note', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  let isThere = false;
  const core = startFakeCore({
    'image:get-path': (data) => (isThere ? { success: true, data } : { success: false, error: 'gone' }),
  });
  const { find } = renderPreview('![x](images/late.png) ![录音](audio/late.webm)');
  const [image, audio] = [find<HTMLImageElement>('img'), find<HTMLAudioElement>('audio')];
  await waitFor(() => expect(image.src).toMatch(/^data:/));
  const load = vi.fn();
  // loadLate calls load only on an audio element with an error, so both are put on it by hand.
  Object.assign(audio, { error: {}, load });
  isThere = true;
  // This message makes the preview look for late files again, although it tells of an error.
  core.push('sync:error', { message: '' });
  await waitFor(() => expect(image.getAttribute('src')).toBe('/app/images/late.png'));
  expect(load).toHaveBeenCalledOnce();
});

it('finds out the length of a recording that does not tell it', () => {
  const { find } = renderPreview('![录音](audio/rec.webm)', { showAudioTranscription: false });
  const audio = find<HTMLAudioElement>('audio');
  const time = () => find('.markdown-audio-time').textContent;
  expect(audio.getAttribute('src')).toBe('/app/audio/rec.webm');
  expect(time()).toBe('0:00 / –:--');
  expect(find('.markdown-audio').textContent).not.toContain('转文字');

  // The getter reads the variable each time, so the length can change later in the test.
  let duration = Number.POSITIVE_INFINITY;
  Object.defineProperty(audio, 'duration', { get: () => duration });
  fireEvent.loadedMetadata(audio);
  // An endless length is answered with a jump far past any real end, which makes the browser find
  // out the true one.
  expect(audio.currentTime).toBeGreaterThan(1e9);
  duration = 65.4;
  fireEvent.seeked(audio);
  fireEvent.timeUpdate(audio);
  expect(time()).toBe('0:00 / 1:05');

  // This also shows that the slider's maximum has grown to the length, since 61 would be capped at
  // 1 before.
  fireEvent.input(find('input'), { target: { value: '61' } });
  fireEvent.timeUpdate(audio);
  expect(time()).toBe('1:01 / 1:05');
});

// The same ogg file goes to one service by its path and to the other as decoded samples; webm is
// decoded for the first one too.
it.each([
  ['audio/a.webm', 'volcengine', 'samples'],
  ['audio/a.ogg', 'volcengine', 'audio/a.ogg'],
  ['audio/a.ogg', 'offline', 'samples'],
] as const)('has %s written down by the service "%s"', async (path, provider, sent) => {
  const samples = new Uint8Array(4);
  vi.mocked(decodeAudioUrl).mockResolvedValue(samples);
  // Each request takes one answer, so the first click fails and the second succeeds.
  const answers = [
    { success: false, error: 'busy' } as const,
    { success: true, data: { text: 'one\ntwo' } } as const,
  ];
  const core = startFakeCore({
    'stt:get-config': () => ({
      success: true,
      data: {
        provider,
        language: 'auto',
        enabled: true,
        volcAppId: '',
        volcToken: '',
        volcResourceId: '',
        offline: { ready: true, busy: false },
      },
    }),
    'stt:transcribe': () => answers.shift() ?? { success: false, error: '' },
  });
  const { find } = renderPreview(`![录音](${path})`);
  const button = find<HTMLButtonElement>('.markdown-audio-transcribe');
  const text = find('.markdown-audio-text');

  fireEvent.click(button);
  // Checked without waiting: the button changes before the handler's first await.
  expect([button.disabled, button.textContent]).toEqual([true, '⏳ 转文字中…']);
  await waitFor(() => expect(button.textContent).toBe('❌ 转文字失败'));
  expect([button.disabled, text.hidden]).toEqual([false, true]);
  fireEvent.click(button);
  await waitFor(() => expect(button.textContent).toBe('🗣 重新转文字'));
  expect([text.hidden, text.textContent]).toEqual([false, 'one\ntwo']);
  expect(core.asked('stt:transcribe')[0]?.[0]).toEqual(sent === 'samples' ? samples : sent);
});
