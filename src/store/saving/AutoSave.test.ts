/*
 * Runs AutoSave on a fake clock against a TestCore that holds one stored note and its drafts.
 * `type` acts as a keystroke: it sets the shared `text` and calls `debouncedSave`, which takes the
 * text through `readChange`, while `save` writes whatever `text` holds when it runs. The tests
 * move the clock and then compare the stored note, the draft copies and the outcome of
 * `flushEditorSaves`. Each test mounts a new editor, which takes part in that flush until it is
 * unmounted.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { AutoSave } from './AutoSave';
import { flushEditorSaves } from './saveBarrier';
import { openPromise, TestCore } from './testCore';

let core: TestCore;
let text: string;
let autoSave: AutoSave;
let unmount: () => void;
const buildUpdates = vi.fn((content: string) => ({ content }));
const save = vi.fn<() => unknown>();

beforeEach(() => {
  vi.useFakeTimers();
  vi.clearAllMocks();
  core = new TestCore({ 1: 'stored' });
  text = 'stored';
  // The reset also drops answers that an earlier test gave to `save`, which clearing the calls
  // leaves in place.
  save.mockReset().mockImplementation(() => core.updateNote(1, { content: text }));
  const readChange = () => {
    // Held from the moment of the change, because `buildUpdates` runs later, when `text` may have
    // moved on.
    const content = text;
    return { noteId: 1, buildUpdates: () => buildUpdates(content) };
  };
  autoSave = new AutoSave({ save, readChange }, { quietMs: 1500, longestMs: 5000 });
  unmount = autoSave.mount();
});
afterEach(async () => {
  unmount();
  // Lets the work that unmounting starts, such as keeping a draft, end while the clock is still
  // the fake one.
  await vi.runAllTimersAsync();
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

function type(typed: string): void {
  text = typed;
  autoSave.debouncedSave();
}

/**
 * Answers with a refusal instead of throwing, so AutoSave itself has to turn the answer into an
 * error.
 */
const fail = (error: string) => async () => ({ success: false, error });

it('leaves the text alone while keys are pressed, then stages the latest and saves after a pause', async () => {
  type('a');
  await vi.advanceTimersByTimeAsync(700);
  type('ab');
  expect(buildUpdates).not.toHaveBeenCalled();
  // 750 ms after the first key, though the second came at 700: later keys don't put off the draft.
  await vi.advanceTimersByTimeAsync(50);
  expect(buildUpdates.mock.calls).toEqual([['ab']]);
  expect(core.getCopies(1)).toEqual(['ab']);

  await vi.advanceTimersByTimeAsync(1449);
  expect(save).not.toHaveBeenCalled();
  // The quiet time counts from the last key: 700 + 1500 = 2200 ms, which is 750 + 1449 + 1.
  await vi.advanceTimersByTimeAsync(1);
  expect(core.stored.get(1)).toBe('ab');
  expect(core.drafts.size).toBe(0);
  expect(autoSave.hasPendingSave()).toBe(false);
});

it('saves every five seconds while somebody types without a pause', async () => {
  for (let key = 0; key < 120; key++) {
    type(`${text}x`);
    await vi.advanceTimersByTimeAsync(100);
  }
  // The keys take 12 seconds and are never 1500 ms apart, so only the longest wait fires, at 5000
  // and 10,000 ms. The next would come at 15,000.
  expect(save).toHaveBeenCalledTimes(2);
});

it('keeps a change pending that came during a save, with its newer draft', async () => {
  const saving = openPromise();
  save.mockImplementationOnce(() => saving.promise);
  type('a');
  await vi.advanceTimersByTimeAsync(1500);
  expect(autoSave.isSaving()).toBe(true);
  type('ab');
  await vi.advanceTimersByTimeAsync(750);
  saving.resolve();
  await vi.advanceTimersByTimeAsync(0);
  expect(autoSave.isSaving()).toBe(false);
  // The save began at change 1 and ended at change 2, so its success must not clear the pending
  // mark, nor the draft of 'ab'.
  expect(autoSave.hasPendingSave()).toBe(true);
  expect(core.getCopies(1)).toEqual(['ab']);

  await vi.advanceTimersByTimeAsync(750);
  expect(core.stored.get(1)).toBe('ab');
  expect(core.drafts.size).toBe(0);
});

it('saves once more when it is asked to during a save', async () => {
  const saving = openPromise();
  save.mockImplementationOnce(() => saving.promise);
  type('a');
  await vi.advanceTimersByTimeAsync(1500);
  const asked = autoSave.saveNow();
  await vi.advanceTimersByTimeAsync(0);
  expect(save).toHaveBeenCalledOnce();
  saving.resolve();
  await asked;
  // `saveNow` counts as a change of its own, so the first save leaves the editor pending and the
  // second one really runs.
  expect(save).toHaveBeenCalledTimes(2);
});

it('keeps a change whose save failed, and saves it with the next one or when the page is saved', async () => {
  save.mockImplementationOnce(fail('数据库忙'));
  type('a');
  await vi.advanceTimersByTimeAsync(10_000);
  // A failed save starts no timer. The change waits for the next edit or for a flush.
  expect(save).toHaveBeenCalledOnce();
  expect(autoSave.hasPendingSave()).toBe(true);
  expect(core.getCopies(1)).toEqual(['a']);

  save.mockImplementationOnce(fail('数据库忙'));
  await expect(flushEditorSaves()).rejects.toThrow('数据库忙');
  await flushEditorSaves();
  expect(core.stored.get(1)).toBe('a');
});

it('has saved a note also when its draft could not be cleared', async () => {
  core.clearDraft.mockRejectedValueOnce(new Error('数据库忙'));
  type('a');
  await autoSave.saveNow();
  await flushEditorSaves();
  expect(core.stored.get(1)).toBe('a');
});

it('leaves no draft behind that arrives later than the save', async () => {
  const staging = openPromise();
  // Fetched before the override, so that the delayed call can still do the usual staging once it
  // is let go.
  const stage = core.stageDraft.getMockImplementation();
  core.stageDraft.mockImplementationOnce(async (draft) => {
    await staging.promise;
    return stage?.(draft) ?? { success: true };
  });
  type('a');
  const saving = autoSave.saveNow();
  await vi.advanceTimersByTimeAsync(1000);
  staging.resolve();
  await saving;
  await vi.advanceTimersByTimeAsync(0);
  expect(core.stored.get(1)).toBe('a');
  expect(core.drafts.size).toBe(0);
});

it('leaves a draft when its save is cancelled, and clears it with the next save', async () => {
  type('a');
  autoSave.cancelSave();
  await vi.advanceTimersByTimeAsync(10_000);
  expect(save).not.toHaveBeenCalled();
  expect(core.getCopies(1)).toEqual(['a']);
  // Cancelling keeps hold of the same UnsavedText, so this save still knows the draft it has to
  // clear.
  await autoSave.saveNow();
  expect(core.drafts.size).toBe(0);
});

it('never clears the draft of text that an outside edit has replaced', async () => {
  type('mine');
  autoSave.releaseText();
  // After the release this starts a new UnsavedText with a draft of its own, and saving it marks
  // only that one as saved.
  type('theirs and more');
  await autoSave.saveNow();
  expect(core.stored.get(1)).toBe('theirs and more');
  expect(core.getCopies(1)).toEqual(['mine']);
});

it('lets the page close when the note is gone and the text stands in a draft', async () => {
  save.mockImplementation(fail('笔记不存在'));
  type('a');
  await expect(autoSave.saveNow()).rejects.toThrow('笔记不存在');
  expect(autoSave.hasPendingSave()).toBe(true);

  // A flush stages when its save starts and again after the refusal. Both have to fail here, as
  // one draft that stands is enough to let the page close.
  core.stageDraft.mockRejectedValueOnce(new Error('磁盘已满')).mockRejectedValueOnce(new Error('磁盘已满'));
  await expect(flushEditorSaves()).rejects.toThrow('笔记不存在');
  await flushEditorSaves();
  expect(core.getCopies(1)).toEqual(['a']);
});

it('does not keep the page open for an editor that is gone, once its text stands in a draft', async () => {
  save.mockImplementation(fail('数据库忙'));
  core.stageDraft.mockRejectedValue(new Error('磁盘已满'));
  type('a');
  await expect(autoSave.saveNow()).rejects.toThrow('数据库忙');
  unmount();
  // The editor no longer takes part, so what fails now is the draft it left and not its save.
  await expect(flushEditorSaves()).rejects.toThrow('草稿暂存失败');
  core.stageDraft.mockReset();
  await flushEditorSaves();
  // The reset also cleared the count, so this is the one attempt of the last flush.
  expect(core.stageDraft).toHaveBeenCalledOnce();
});

it('waits for the save that runs while its editor goes', async () => {
  const saving = openPromise();
  save.mockImplementationOnce(() => saving.promise);
  type('a');
  await vi.advanceTimersByTimeAsync(1500);
  // Unmounting cancels what is pending but not the running save, which the flush still has to wait
  // for and which clears its draft at the end.
  unmount();
  const onFlushed = vi.fn();
  const flushing = flushEditorSaves().then(onFlushed);
  await vi.advanceTimersByTimeAsync(1000);
  expect(onFlushed).not.toHaveBeenCalled();
  saving.resolve();
  await flushing;
  expect(core.drafts.size).toBe(0);
});
