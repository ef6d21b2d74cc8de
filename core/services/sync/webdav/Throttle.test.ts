/*
 * Drives the throttle with a clock that jumps instead of waiting, and reads from the recorded
 * waits how long requests were held back. A second throttle for the same host takes up the saved
 * state, which is how a restart is played.
 */
import { expect, it } from 'vitest';
import { PROJECT } from '../../../../common/projectAddresses';
import { useTestPages } from '../../../ipc/testPages';
import { timeLimitFor } from './Connection';
import { Throttle } from './Throttle';

useTestPages(() => {});

const COUNTING_HOST = `dav.${PROJECT.nutstoreDomain}`;

function startClock() {
  let time = 1_000_000_000;
  const waits: number[] = [];
  // Time moves as soon as a wait begins, before its promise settles.
  const wait = async (ms: number) => {
    waits.push(ms);
    time += ms;
  };
  return { now: () => time, wait, waits };
}

async function admit(throttle: Throttle, count: number): Promise<void> {
  for (let request = 0; request < count; request++) await throttle.admit();
}

it('keeps within the limits of the provider that has some, also across a restart', async () => {
  const clock = startClock();
  const start = clock.now();
  await admit(new Throttle(COUNTING_HOST, clock), 599);
  // A cooldown follows every 50th request, so 599 requests bring 11. No gaps of 200 ms appear,
  // since those are measured from the last noted success.
  expect(clock.waits).toEqual(Array(11).fill(2000));

  // The saved count is 599, so the next request has to wait for the end of the window.
  const restarted = new Throttle(COUNTING_HOST, clock);
  await restarted.admit();
  expect(clock.now() - start).toBeGreaterThanOrEqual(30 * 60_000);
  restarted.noteSuccess();
  await restarted.admit();
  expect(clock.waits.at(-1)).toBe(200);
});

it('lets any other server be asked without a pause', async () => {
  const clock = startClock();
  await admit(new Throttle(`not${PROJECT.nutstoreDomain}`, clock), 700);
  expect(clock.waits).toEqual([]);
});

it('backs off for longer each time, remembers it for that host only, and forgets it after a success', async () => {
  const clock = startClock();
  const throttle = new Throttle('one.example', clock);
  const beRefused = async (retryAfter?: number) => {
    // Three refusals count as one: the first sets a pause, and the others come while it lasts.
    for (let underWay = 0; underWay < 3; underWay++) throttle.noteTooManyRequests(retryAfter);
    await new Throttle('other.example', clock).admit();
    await new Throttle('one.example', clock).admit();
  };
  for (let time = 0; time < 4; time++) await beRefused();
  // The fourth pause would be 480 s and is cut to 300 s.
  expect(clock.waits).toEqual([60_000, 120_000, 240_000, 300_000]);
  throttle.noteSuccess();
  await beRefused();
  await beRefused(900_000);
  // The server's wish of 900 s beats the computed 120 s, and the cap does not apply to it.
  expect(clock.waits.slice(4)).toEqual([60_000, 900_000]);
});

it('lets those that wait together share the next window', async () => {
  const clock = startClock();
  const throttle = new Throttle(COUNTING_HOST, clock);
  await admit(throttle, 599);
  await Promise.all([1, 2, 3].map(() => throttle.admit()));
  // With the three above this makes 599 in the new window. Had each of them begun a window of its
  // own, the count would fall short and the last request would not wait.
  await admit(throttle, 596);
  const second = clock.now();
  await throttle.admit();
  expect(clock.now() - second).toBeGreaterThan(20 * 60_000);
});

it('gives a long body more time, up to five minutes', () => {
  // The text has 51,200 characters but 153,600 bytes, which add 30 s at 5120 bytes a second. The
  // array would add 391 s and meets the cap.
  const bodies = [undefined, '字'.repeat(50 * 1024), new Uint8Array(2_000_000)];
  expect(bodies.map((body) => timeLimitFor(body, 30_000))).toEqual([30_000, 60_000, 300_000]);
});
