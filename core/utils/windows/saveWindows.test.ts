/*
 * Pins down which answers of a page count as saved and which must reject. Flush functions are put
 * into the recording shell's page globals under either of the two names that `saveWindow` tries,
 * and the tests look at how the promise settles. The last test covers several windows that finish
 * in a different order from their list.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { createRecordingShell, type RecordingShell } from '../../shell/recording/RecordingShell';
import { type DesktopWindow, PageCallError } from '../../shell/types';
import { saveAllWindows, saveWindow } from './saveWindows';

let recording: RecordingShell;
const openWindow = (): DesktopWindow =>
  recording.shell.windows.create({ page: 'standalone', width: 400, height: 300 });

beforeEach(() => {
  recording = createRecordingShell('/nowhere');
});

describe('saving a window', () => {
  // No `error` means that the save must resolve. A crashed page belongs to these: `saveWindow`
  // asks it a second time, hears `closed` again and gives up quietly.
  const cases: readonly (readonly [what: string, flush: unknown, error: string | undefined])[] = [
    ['a page without anything to save', undefined, undefined],
    ['nothing', () => undefined, undefined],
    ['success', () => ({ success: true }), undefined],
    ['false', () => false, '保存失败，窗口已保留'],
    ['a failure without a reason', () => ({ success: false }), '保存失败，窗口已保留'],
    ['a failure with its reason', () => ({ success: false, error: '磁盘已满' }), '磁盘已满'],
    ['an error', () => Promise.reject(new Error('数据库已锁定')), '数据库已锁定'],
    ['a page whose process crashed', () => Promise.reject(new PageCallError('closed', 'gone')), undefined],
  ];

  it.each(cases)('%s', async (_what, flush, error) => {
    // Only the second name is set, so each answer also proves that a missing first function is
    // passed over.
    if (flush) recording.pages.globals.set('__saveBeforeClose', flush);
    const saving = saveWindow(openWindow());
    if (error === undefined) await expect(saving).resolves.toBeUndefined();
    else await expect(saving).rejects.toThrow(error);
  });

  it('tells the page why it is asked', async () => {
    const flush = vi.fn();
    recording.pages.globals.set('__flushEditorSaves', flush);
    await saveWindow(openWindow(), 1000, { reason: 'sync' });
    // `toEqual` overlooks the `mayStay: undefined` that is sent along; a strict comparison would
    // fail.
    expect(flush.mock.calls[0]?.[0]).toEqual({ reason: 'sync' });
  });

  it('never takes silence for a finished save', async () => {
    recording.pages.globals.set('__flushEditorSaves', () => new Promise(() => {}));
    await expect(saveWindow(openWindow(), 20)).rejects.toThrow('保存仍未完成，请稍后重试；窗口已保留');
  });
});

it('waits for all windows and reports the first failure in their order', async () => {
  const windows = [openWindow(), openWindow(), openWindow()];
  const finished: number[] = [];
  recording.pages.globals.set('__flushEditorSaves', async (_reason: unknown, id: number) => {
    // Windows 1, 2 and 3 wait 30, 20 and 10 ms, so window 3 fails first by the clock, yet window 2
    // must be reported because it stands earlier in the list.
    await new Promise((resolve) => setTimeout(resolve, 40 - 10 * id));
    finished.push(id);
    return id === 1 ? true : { success: false, error: `window ${id}` };
  });
  await expect(saveAllWindows(windows)).rejects.toThrow('window 2');
  // Giving up at the first rejection would leave a single entry here.
  expect(finished).toHaveLength(3);
});
