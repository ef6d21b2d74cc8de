/*
 * Checks when the proxy page saves, what it sends and what it shows if loading or saving fails. A
 * fake core serves a stored proxy that is switched off and records the saves, while fake timers
 * step around the delay of 500 ms. The payloads hold just the changed fields, so the exact
 * comparisons also prove that nothing else was sent.
 */
import { act, fireEvent, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { startFakeCore } from '../../api/fakeCore';
import { PAGE_ANSWERS, renderTab } from '../shared/renderTab';
import { ProxySettings } from './ProxySettings';

const stored = { enabled: false, protocol: 'http', host: 'old', port: '1' };
const wait = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));
const flip = () => fireEvent.click(screen.getByRole('switch'));

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/**
 * The given answers are spread last and so replace the usual ones. saved lists the payloads in the
 * order they were sent.
 */
async function open(answers: Parameters<typeof startFakeCore>[0] = {}) {
  const core = startFakeCore({
    ...PAGE_ANSWERS,
    'proxy:get-config': () => ({ success: true, data: stored }),
    'proxy:save-config': () => ({ success: true }),
    ...answers,
  });
  const { unmount } = await renderTab(<ProxySettings />);
  return { unmount, saved: () => core.asked('proxy:save-config').flat() };
}

it('saves once the typing has paused, nothing for a change that is taken back, and the last edit on leaving', async () => {
  const { saved, unmount } = await open();
  flip();
  // 400 ms is within the delay, so switching back cancels the pending save, and the 600 ms after
  // it pass without one.
  await wait(400);
  flip();
  await wait(600);
  flip();
  // Each change comes 400 ms after the last and restarts the delay, so the switch and three edits
  // end in a single save.
  for (const value of ['n', 'ne', 'new']) {
    await wait(400);
    fireEvent.change(screen.getByRole('textbox', { name: '主机地址' }), { target: { value } });
  }
  await wait(500);
  expect(saved()).toEqual([{ enabled: true, host: 'new' }]);

  fireEvent.click(screen.getByText('V2rayN: 10809'));
  // Leaves before the delay is over; the pending edit has to go out at once.
  unmount();
  expect(saved()[1]).toEqual({ host: '127.0.0.1', port: '10809' });
});

it('puts the parts of a pasted address into their fields', async () => {
  const { saved } = await open();
  flip();
  const host = screen.getByRole<HTMLInputElement>('textbox', { name: '主机地址' });
  fireEvent.change(host, { target: { value: 'http://10.0.0.2:1080' } });
  // The status line shows the address taken apart while the field still holds the pasted text.
  screen.getByText('已启用 - http://10.0.0.2:1080');
  fireEvent.blur(host);
  expect(host.value).toBe('10.0.0.2');
  await wait(500);
  expect(saved()).toEqual([{ enabled: true, host: '10.0.0.2', port: '1080' }]);
});

it('saves a change back while the first is still on its way', async () => {
  // The answer never comes, so the second save can only go out if the first was counted as stored
  // when it was sent.
  const { saved } = await open({ 'proxy:save-config': () => new Promise(() => {}) });
  for (const _turn of ['on', 'off']) {
    flip();
    await wait(500);
  }
  expect(saved()).toMatchObject([{ enabled: true }, { enabled: false }]);
});

it('keeps what could not be saved on screen, says why, and saves it with the next change', async () => {
  const { saved } = await open({ 'proxy:save-config': () => ({ success: false, error: '磁盘已满' }) });
  flip();
  await wait(500);
  screen.getByText('磁盘已满');
  screen.getByText('已启用 - http://old:1');
  fireEvent.click(screen.getByText('V2rayN: 10809'));
  await wait(500);
  // The failed switch is sent again along with the preset, because the stored proxy went back to
  // being off.
  expect(saved()[1]).toEqual({ enabled: true, host: '127.0.0.1', port: '10809' });
});

// The load fails in two ways: with no answer set for the channel, and with an answer that reports
// an error.
it.each([undefined, () => ({ success: false, error: 'locked' })])(
  'saves nothing after a failed load',
  async (load) => {
    vi.spyOn(console, 'error').mockReturnValue();
    const { saved, unmount } = await open({ 'proxy:get-config': load });
    screen.getByText('加载代理配置失败');
    flip();
    await wait(500);
    unmount();
    expect(saved()).toEqual([]);
  },
);
