/*
 * Checks the saving of text that no view shows any more. A passing refusal is told once, blocks
 * closing and is tried again; a lasting one is told and dropped. Saves left over stay in a map of
 * the module, so a test has to end with its save stored or given up.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { errorMessage } from '../../../common/errorMessage';
import { subscribeNotify } from '../../ui/notify/notify';
import { flushEditorSaves } from './saveBarrier';
import { saveUntilStored } from './saveUntilStored';

const notices = vi.fn();
let stopListening = () => {};
beforeEach(() => {
  vi.useFakeTimers();
  stopListening = subscribeNotify(notices);
});
afterEach(() => {
  vi.useRealTimers();
  stopListening();
  notices.mockReset();
});

it.each(['database or disk is full', 'database is locked'])(
  'stores what "%s" has refused once that is over, and keeps the window until then',
  async (reason) => {
    let isRefused = true;
    const stored = vi.fn();
    await saveUntilStored(async () => {
      if (isRefused) throw new Error(reason);
      stored();
    });
    expect(notices).toHaveBeenCalledOnce();
    // The flush fails with the text that `errorMessage` makes of the reason, not with the raw one.
    await expect(flushEditorSaves({ reason: 'close' })).rejects.toThrow(errorMessage(new Error(reason)));
    isRefused = false;
    // The flush sends at once and the timer is due after 5 seconds. Whichever stores first removes
    // the save, so the other finds nothing to do.
    await Promise.all([flushEditorSaves({ reason: 'close' }), vi.advanceTimersByTimeAsync(20_000)]);
    expect(stored).toHaveBeenCalledOnce();
    // Only the first refusal is told; later tries fail silently.
    expect(notices).toHaveBeenCalledOnce();
  },
);

it('tells of what will never be stored, and lets the window go', async () => {
  await saveUntilStored(async () => {
    throw new Error('待办不存在');
  });
  expect(notices).toHaveBeenCalledWith(expect.objectContaining({ message: '保存失败：待办不存在' }));
  await flushEditorSaves({ reason: 'close' });
});
