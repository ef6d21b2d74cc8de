/*
 * Checks how subscriptions end, that one broken callback leaves the others working, and how long
 * early events are kept. Each test starts with a new `Subscriptions`, and `hear` notes channel and
 * payload in the shared `heard` list.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Subscriptions } from './Subscriptions';

let subscriptions: Subscriptions;
const heard: unknown[] = [];
const hear = (event: { readonly channel: string }, payload: unknown) => heard.push([event.channel, payload]);

beforeEach(() => {
  // Has to come before the constructor, which sets the timer that ends the starting phase.
  vi.useFakeTimers();
  subscriptions = new Subscriptions();
  heard.length = 0;
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test('an unsubscribe function ends its own subscription, however often it is called', () => {
  const end = subscriptions.add('a', hear);
  subscriptions.add('a', hear);
  end();
  // Must find nothing left to end; if it went by the callback, the second subscription would
  // vanish too.
  end();
  subscriptions.emit('a', 1);
  expect(heard).toEqual([['a', 1]]);
});

test('removing a callback ends one subscription on that channel', () => {
  for (const channel of ['a', 'a', 'b']) subscriptions.add(channel, hear);
  subscriptions.remove('a', hear);
  for (const channel of ['a', 'b']) subscriptions.emit(channel, 1);
  subscriptions.remove('a', hear);
  // By now none is left on this channel, and the call must pass without an error.
  subscriptions.remove('a', hear);
  subscriptions.emit('a', 2);
  expect(heard).toEqual([
    ['a', 1],
    ['b', 1],
  ]);
});

test('a callback that throws does not keep the others from hearing', () => {
  const report = vi.fn();
  vi.stubGlobal('reportError', report);
  subscriptions.add('a', () => {
    throw new Error('broken');
  });
  subscriptions.add('a', hear);
  subscriptions.emit('a', 1);
  expect(heard).toEqual([['a', 1]]);
  expect(report).toHaveBeenCalledWith(new Error('broken'));
});

test('while the page starts, events wait for the first who listen', async () => {
  subscriptions.emit('a', 'early');
  subscriptions.add('a', hear);
  subscriptions.add('a', hear);
  // Lets the microtasks queued by `add` run. The first delivers to both subscribers, the second
  // finds nothing waiting.
  await Promise.resolve();
  expect(heard).toEqual([
    ['a', 'early'],
    ['a', 'early'],
  ]);
});

test('later nothing waits', async () => {
  subscriptions.emit('a', 'early');
  vi.runAllTimers();
  subscriptions.emit('a', 'late');
  subscriptions.add('a', hear);
  await Promise.resolve();
  expect(heard).toEqual([]);
});
