import { setTimeout as sleep } from 'node:timers/promises';
import type { Page } from 'playwright-core';

/** Kilobytes that a page still holds after a collection: its objects, their buffers and its document. */
export async function readPageMemory(page: Page): Promise<number> {
  const session = await page.context().newCDPSession(page);
  await sleep(1000); // Transitions and short timers hold on to the screen before.
  // The first frees what keeps parts of the document alive.
  for (let pass = 0; pass < 2; pass++) await session.send('HeapProfiler.collectGarbage');
  const { usedSize, embedderHeapUsedSize, backingStorageSize } = await session.send('Runtime.getHeapUsage');
  await session.detach();
  return (usedSize + embedderHeapUsedSize + backingStorageSize) / 1024;
}
