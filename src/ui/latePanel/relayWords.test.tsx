import { beforeEach, expect, it, vi } from 'vitest';
import { claimWords, offerWords } from './relayWords';

/** What the windows hold, by name: who wants it too hears when the window has gone. */
const held = new Map<string, () => void>();

beforeEach(() => {
  const request = async (name: string, act: () => unknown) => {
    // The asking window comes first and holds the lock of its claim. The offering one then waits
    // here until `free` is called.
    if (held.has(name)) await new Promise<void>((free) => held.set(name, free));
    else held.set(name, () => {});
    return act();
  };
  vi.stubGlobal('navigator', { locks: { request } });
});

it('hands a second window of a note its words while the first one still tells that it has stored its own', async () => {
  const isClosing = new Promise<void>(() => {});
  const areFirstStored = offerWords('note-1', Promise.resolve('one'), isClosing);
  const first = claimWords('note-1', 100);
  expect(await first.words).toBe('one');
  const areSecondStored = offerWords('note-1', Promise.resolve('two'), isClosing);
  // The second offer hears this "stored" too, but must not end by it, since the claim isn't its
  // own.
  first.confirm();
  expect(await areFirstStored).toBe(true);
  const second = claimWords('note-1', 100);
  expect(await second.words).toBe('two');
  second.confirm();
  expect(await areSecondStored).toBe(true);
});

it('answers at once when the window that has asked for the words closes without storing them', async () => {
  const areStored = offerWords('note-2', Promise.resolve('milk'), new Promise(() => {}));
  await claimWords('note-2', 100).words;
  // Frees the lock, as the end of a window would, without any "stored" before it.
  for (const close of held.values()) close();
  expect(await areStored).toBe(false);
});
