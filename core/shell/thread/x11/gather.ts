import { setTimeout as sleep } from 'node:timers/promises';

/**
 * Many calls in quick succession make one run of the task, `pauseMs` after the first of them. What is asked for during
 * a run gets a run of its own afterwards, so the last one always sees the last state.
 */
export function gather(pauseMs: number, task: () => Promise<void>): () => void {
  let isWanted = false;
  let isRunning = false;

  async function run(): Promise<void> {
    isRunning = true;
    while (isWanted) {
      await sleep(pauseMs);
      isWanted = false;
      await task();
    }
    isRunning = false;
  }

  return () => {
    isWanted = true;
    if (!isRunning) void run();
  };
}
