/*
 * Checks that SaveQueue runs its jobs one at a time, turns answers that say no into rejections,
 * and remembers failed notes, so that `flush` refuses until each is saved or gone.
 */
import { expect, it, vi } from 'vitest';
import { SaveQueue } from './SaveQueue';
import { openPromise } from './testCore';

const REFUSED = '仍有笔记保存失败，请返回该笔记重试保存后再同步或退出';

it('saves one note after the other, also after a failure', async () => {
  const queue = new SaveQueue();
  const first = openPromise();
  const save = vi.fn();
  const jobs = [queue.add(1, () => first.promise), queue.add(2, save)];
  // A turn of the event loop, enough for the second job to start if it didn't wait for the first.
  await new Promise((resolve) => setTimeout(resolve));
  expect(save).not.toHaveBeenCalled();
  first.reject(new Error('数据库忙'));
  await expect(jobs[0]).rejects.toThrow('数据库忙');
  // `save` answers undefined, which counts as saved.
  await jobs[1];
  expect(save).toHaveBeenCalledOnce();
});

it.each([
  ['false', false, '保存未完成'],
  ['a failure with a reason', { success: false, error: '数据库忙' }, '数据库忙'],
  ['a failure without one', { success: false }, '保存未完成'],
  ['a cancelled save', { cancelled: true }, '保存未完成'],
])('takes %s for a failure', async (_what, answer, message) => {
  await expect(new SaveQueue().add(1, async () => answer)).rejects.toThrow(message);
});

it('refuses as long as a note is not saved', async () => {
  const queue = new SaveQueue();
  await expect(queue.add(1, () => false)).rejects.toThrow();
  // Failures are kept by note: success with note 2 doesn't excuse note 1, but the later save of
  // note 1 does.
  await queue.add(2, () => true);
  await expect(queue.flush()).rejects.toThrow(REFUSED);
  expect([queue.hasFailed(1), queue.hasFailed(2)]).toEqual([true, false]);
  await queue.add(1, () => ({ success: true }));
  await queue.flush();
});

it('also waits for the saves that are added while it waits', async () => {
  const queue = new SaveQueue();
  const late = openPromise();
  const onFlushed = vi.fn();
  queue.add(1, () => {
    // Not returned, so the first job ends while this one is open. A flush that waited only for the
    // jobs known at its start would be over too early.
    queue.add(2, () => late.promise);
  });
  const flushing = queue.flush().then(onFlushed);
  await new Promise((resolve) => setTimeout(resolve));
  expect(onFlushed).not.toHaveBeenCalled();
  late.resolve();
  await flushing;
});

it('lets the page close when the note to save is in the trash', async () => {
  const queue = new SaveQueue();
  // The caller still hears of it, but this reason isn't remembered as a failure, unlike the plain
  // `false` above.
  await expect(queue.add(1, () => ({ success: false, error: '笔记不存在' }))).rejects.toThrow('笔记不存在');
  await queue.flush();
});

it('lets the page close when a note is deleted after its save has failed', async () => {
  const gone: number[] = [];
  // The queue asks this about failed notes. The second flush passes without a new save, only
  // because the answer for note 1 has changed.
  const queue = new SaveQueue(async (id) => gone.includes(id));
  await expect(queue.add(1, () => false)).rejects.toThrow();
  await expect(queue.flush()).rejects.toThrow(REFUSED);
  gone.push(1);
  await queue.flush();
});
