import type { Page } from 'playwright-core';

/** For how many microseconds some work keeps a page's main thread busy. */
export type MeasureWork = (work: () => Promise<unknown>) => Promise<number>;

/** Counts the processor's time, so that other programs on the computer hardly matter. */
export async function watchMainThread(page: Page): Promise<MeasureWork> {
  const session = await page.context().newCDPSession(page);
  await session.send('Performance.enable', { timeDomain: 'threadTicks' });
  const readBusyTime = async () => {
    const { metrics } = await session.send('Performance.getMetrics');
    return (metrics.find(({ name }) => name === 'TaskDuration')?.value ?? Number.NaN) * 1_000_000;
  };
  return async (work) => {
    const before = await readBusyTime();
    await work();
    return (await readBusyTime()) - before;
  };
}
