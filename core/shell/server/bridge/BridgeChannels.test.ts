/*
 * Drives BridgeChannels directly, with a fake window in place of a desktop window and no socket in
 * between. Handlers and listeners are registered under channel names, then `answer` and `hear` are
 * called as they would be for a page's message. Requests end in a promise, so their failures are
 * awaited as rejections; one-way messages are delivered before `hear` returns.
 */
import { expect, test, vi } from 'vitest';
import type { DesktopWindow } from '../../types/windows';
import { BridgeChannels } from './BridgeChannels';

const send = vi.fn();
// Only what a handler's sender makes use of.
const window = { id: 7, send } as Partial<DesktopWindow> as DesktopWindow;

/**
 * Any id but 7 finds no window, so a sender could not be described for it.
 */
function makeChannels() {
  return new BridgeChannels((id) => (id === 7 ? window : undefined));
}

test('a handler gets the arguments and the way back to the window that asks', async () => {
  const channels = makeChannels();
  channels.handle('window:set-size', (sender, width, height) => {
    sender.send('window:always-on-top-changed', true);
    // The arguments arrive spread, not as an array: 3 * 4 gives 12.
    return sender.id === 7 && sender.window === window && width * height === 12;
  });
  expect(await channels.answer(7, 'window:set-size', [3, 4])).toBe(true);
  expect(send).toHaveBeenCalledWith('window:always-on-top-changed', true);
});

test('a channel has one handler at a time', async () => {
  const channels = makeChannels();
  await expect(channels.answer(7, 'window:focus', [])).rejects.toThrow(
    "No handler registered for 'window:focus'",
  );
  channels.handle('window:focus', () => true);
  // `handle` throws at once, hence the wrapping function, while `answer` is async and rejects.
  expect(() => channels.handle('window:focus', () => false)).toThrow('window:focus');
  channels.removeHandler('window:focus');
  channels.handle('window:focus', () => false);
  expect(await channels.answer(7, 'window:focus', [])).toBe(false);
});

test('what a handler throws is the page’s error, at once or later', async () => {
  const channels = makeChannels();
  channels.handle('window:hide', () => {
    throw new Error('不行');
  });
  channels.handle('window:show', () => Promise.reject(new Error('later')));
  await expect(channels.answer(7, 'window:hide', [])).rejects.toThrow('不行');
  await expect(channels.answer(7, 'window:show', [])).rejects.toThrow('later');
});

test('what may write into the database is answered in its turn', async () => {
  // Never runs the handler it is given, so the result shows only which `asks` value came with the
  // channel.
  const inTurn = vi.fn((asks: boolean | undefined) => (asks ? 'at once' : 'in turn'));
  const channels = new BridgeChannels(() => window, inTurn);
  for (const channel of ['note:get-all', 'note:create'] as const) channels.handle(channel, vi.fn());
  expect(await channels.answer(7, 'note:get-all', [])).toBe('at once');
  expect(await channels.answer(7, 'note:create', [])).toBe('in turn');
});

test('every listener hears a one-way message', () => {
  const channels = makeChannels();
  const heard: unknown[] = [];
  for (const name of ['a', 'b']) {
    channels.listen('widget:desktop-mouse-capture', ({ id }, isWanted) => heard.push([name, id, isWanted]));
  }
  channels.hear(7, 'widget:desktop-mouse-capture', true);
  // A channel without listeners is passed over in silence.
  channels.hear(7, 'nobody:listens', true);
  expect(heard).toEqual([
    ['a', 7, true],
    ['b', 7, true],
  ]);
});
