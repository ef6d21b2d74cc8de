/*
 * Checks how the page's one save queue recovers from failures. A failed save leaves its note id
 * behind, so flushing rejects until a retry succeeds or the note proves gone. The queue outlives a
 * test, so a test must end with no failed id in it.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { backgroundSaves, saveBeforeDeleting, saveQueue } from './pageSaves';
import { flushEditorSaves, registerEditorFlush } from './saveBarrier';
import { TestCore } from './testCore';
import { UnsavedText } from './UnsavedText';

let core: TestCore;
beforeEach(() => {
  core = new TestCore();
});
afterEach(() => vi.unstubAllGlobals());

it('tries a failed save again before it keeps the page open', async () => {
  const text = new UnsavedText({ noteId: 1, buildUpdates: () => ({ content: 'mine' }) });
  core.fail = () => '数据库忙';
  await expect(backgroundSaves.save(text, core)).rejects.toThrow('数据库忙');
  await expect(flushEditorSaves()).rejects.toThrow('仍有笔记保存失败');
  core.fail = () => undefined;
  await flushEditorSaves();
  expect(core.stored.get(1)).toBe('mine');
});

it('asks the core whether a note that could not be saved still exists', async () => {
  const answer = { success: false, error: '数据库忙' };
  vi.stubGlobal('appBridge', { invoke: async () => answer });
  await expect(saveQueue.add(1, () => false)).rejects.toThrow();
  await expect(flushEditorSaves()).rejects.toThrow('仍有笔记保存失败');
  // The stub hands out this same object, so its next answer changes too. `isRefused` then turns
  // the failed lookup into "gone", and `flush` drops note 1.
  answer.error = '笔记不存在';
  await flushEditorSaves();
});

it('saves what is typed before a note is deleted, and never stops the deletion', async () => {
  // Rejects the first call only; `saveBeforeDeleting` catches that and still resolves.
  const flush = vi.fn().mockRejectedValueOnce(new Error('数据库忙'));
  const unregister = registerEditorFlush(flush);
  await saveBeforeDeleting();
  unregister();
  expect(flush).toHaveBeenCalledOnce();
});
