import { rmSync } from 'node:fs';
import path from 'node:path';
import { expect, it, onTestFinished, vi } from 'vitest';
import { MINUTE_MS } from '../../../common/durations';
import { PROJECT } from '../../../common/projectAddresses';
import { useWebDav } from '../../../tests/support/peers/useWebDav';
import { getShell } from '../../shell';
import { createDevice } from './testDevices';

const dav = useWebDav('apache');
const BASE_URL = `http://dav.${PROJECT.nutstoreDomain}/dav`;

/** The real server under the name of the provider that lets 600 requests through in any half an hour. */
function countRequests() {
  const clock = { now: 1_800_000_000_000 };
  const { network } = getShell();
  // Taken before the spy is in place, or the replacement would call itself.
  const send = network.fetch.bind(network);
  onTestFinished(() => void vi.restoreAllMocks());
  // Another computer of the account has used some of them.
  let passed: number[] = Array(100).fill(clock.now);
  vi.spyOn(network, 'fetch').mockImplementation(async (url, options) => {
    clock.now += 50;
    // The times older than 30 minutes drop out. With 100 used at the start, 500 more get through
    // before the first 503; refused requests are not counted.
    passed = passed.filter((time) => time > clock.now - 30 * MINUTE_MS);
    if (passed.length === 600) return new Response('', { status: 503 });
    passed.push(clock.now);
    return send(String(url).replace(BASE_URL, dav.proxy.baseUrl), options);
  });
  return clock;
}

it.each([
  ['at one go', false, 40],
  ['although it is stopped meanwhile', true, 75],
])('fills a folder with 1,000 notes under a limit of requests, %s', async (_, isStopped, minutes) => {
  const device = await createDevice('a', { ...dav.account, baseUrl: BASE_URL });
  for (let index = 0; index < 1000; index++) device.write(`n${index}`, { title: 't', content: `${index}` });
  const clock = countRequests();
  const start = clock.now;
  const now = () => clock.now;
  const wait = async (ms: number) => {
    const end = clock.now + ms;
    // Those that wait together wait the same time.
    await null;
    // Waits that overlap must not add up: two of 1,000 ms begun together move the clock by 1,000
    // ms.
    clock.now = Math.max(clock.now, end);
  };

  if (isStopped) {
    await new Promise<void>((stopped) => {
      let isRunning = true;
      const waitUntilStopped = (ms: number) => {
        // Once the client has had to wait, this stays false. The promise below never settles, so
        // the old pass hangs for good as if its program had ended.
        isRunning &&= engine.client.waitingUntil === 0;
        if (isRunning) return wait(ms);
        stopped();
        return new Promise<void>(() => {});
      };
      const engine = device.restart({}, { now, wait: waitUntilStopped });
      void engine.performSync();
    });
    // The abandoned pass never gave up its lock, which would stand in the way of the next engine.
    rmSync(path.join(device.folder, 'sync-manifest.lock'));
  }
  device.restart({}, { now, wait });
  await device.sync();

  expect(Object.keys(JSON.parse(dav.read('Zezar/manifest.json') ?? '').files)).toHaveLength(1002);
  expect((clock.now - start) / MINUTE_MS).toBeLessThan(minutes);
});
