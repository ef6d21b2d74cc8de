/*
 * Polls a question, 20 ms after each empty answer, until something comes or the time is up.
 */
import { setTimeout as sleep } from 'node:timers/promises';

type Maybe<Answer> = Answer | undefined;

/** Asks again and again until there is an answer. */
export async function waitFor<Answer>(
  what: string,
  ask: () => Maybe<Answer> | Promise<Maybe<Answer>>,
  timeoutMs = 90_000,
): Promise<Answer> {
  const end = performance.now() + timeoutMs;
  while (performance.now() < end) {
    const answer = await ask();
    // False, null and 0 end the wait too; only undefined means not yet.
    if (answer !== undefined) return answer;
    await sleep(20);
  }
  throw new Error(`Waited ${timeoutMs / 1000} s in vain for ${what}`);
}
