/*
 * Measures how long a small request from the page takes while a PDF is being converted, against
 * the same request at rest. Playwright sends timeTrips into the page as source text, so it can use
 * its argument and the page's globals but nothing else from this module. The PDF has to be
 * installed at the path below, or prepare fails.
 */
import { readFile } from 'node:fs/promises';
import type { AppBridge } from '../../common/bridge';
import { startProgram } from '../../tests/support/program';
import { waitForBridge } from '../../tests/support/waitForBridge';
import { compare } from './support/compare';

compare('A round trip while a PDF of some hundred pages is converted', {
  unit: 'µs',
  rounds: 1,
  prepare: async () => {
    // Read as base64, because a string passes into the page as an argument.
    const book = await readFile('/usr/share/debian-reference/debian-reference.zh-cn.pdf', 'base64');
    const { page } = await startProgram();
    await waitForBridge(page);
    await page.evaluate(timeTrips, ''); // until the start has settled
    return {
      program: { name: 'converting', measure: () => page.evaluate(timeTrips, book) },
      baseline: { name: 'at rest', measure: () => page.evaluate(timeTrips, '') },
    };
  },
});

declare const appBridge: AppBridge;

/** Runs in the page, whose clock is too coarse for a single trip. Without a file nothing is converted. */
async function timeTrips(base64: string): Promise<number> {
  // Ten trips are timed together: a batch of 4 ms gives 4 * 1000 / 10 = 400 µs for each.
  const batch = 10;
  const times: number[] = [];
  const bytes = Uint8Array.from(atob(base64), (character) => character.charCodeAt(0));
  let isConverting = bytes.length > 0;
  // The flag falls on failure too, or the loop below would not end.
  const conversion = isConverting
    ? appBridge.externalFiles.convert(bytes, 'book.pdf').finally(() => {
        isConverting = false;
      })
    : undefined;
  // Runs until the conversion is over, but for 300 batches at least, so the middle value always
  // has enough to stand on.
  while (isConverting || times.length < 300) {
    const start = performance.now();
    for (let trip = 0; trip < batch; trip++) await appBridge.system.getPlatform();
    times.push(((performance.now() - start) * 1000) / batch);
  }
  const answer = await conversion;
  if (answer && !answer.success) throw new Error(answer.error);
  return times.sort((a, b) => a - b)[times.length >> 1] ?? Number.NaN;
}
