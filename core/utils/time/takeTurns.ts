import { setImmediate } from 'node:timers/promises';

/** So long may one piece of a long work hold up everything else. */
const TURN_MS = 20;

/** For a loop over all of somebody's notes: awaited in each round, it lets everybody else in as soon as it has taken too long. */
export function takeTurns(): () => Promise<void> | undefined {
  let end = performance.now() + TURN_MS;
  const giveWay = async () => {
    await setImmediate();
    end = performance.now() + TURN_MS;
  };
  return () => (performance.now() < end ? undefined : giveWay());
}
