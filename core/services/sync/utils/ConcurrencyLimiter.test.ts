/*
 * Runs four jobs through a limiter of two and slips in a fifth just as a place falls free, then
 * checks that the limit held and that nobody is left waiting.
 */
import { expect, it } from 'vitest';
import { ConcurrencyLimiter } from './ConcurrencyLimiter';

it('keeps to its limit when jobs fail and newcomers take the place of a woken one', async () => {
  const limiter = new ConcurrencyLimiter(2);
  const counts: number[] = [];
  const newcomers: Promise<unknown>[] = [];
  const job = async () => {
    // The limiter counts a job before calling it, so each number includes the job itself.
    counts.push(limiter.activeCount);
    await new Promise(setImmediate);
  };
  const failing = () => {
    const outcome = job().then(() => Promise.reject(new Error('failed')));
    // Heard right after the limiter has heard of the end, and before the caller that it woke.
    queueMicrotask(() => outcome.catch(() => newcomers.push(limiter.run(job))));
    return outcome;
  };
  const outcomes = await Promise.allSettled([failing, job, job, job].map((work) => limiter.run(work)));
  await Promise.all(newcomers);
  expect(outcomes.map(({ status }) => status)).toEqual(['rejected', 'fulfilled', 'fulfilled', 'fulfilled']);
  // Five is the first four and the newcomer.
  expect([counts.length, Math.max(...counts), limiter.activeCount, limiter.pendingCount]).toEqual([
    5, 2, 0, 0,
  ]);
});
