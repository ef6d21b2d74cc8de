import { expect, it } from 'vitest';
import { claimWords, offerWords } from './relayWords';

it('hands a second window of a note its words while the first one still tells that it has stored its own', async () => {
  const isClosing = new Promise<void>(() => {});
  const areFirstStored = offerWords('note-1', Promise.resolve('one'), isClosing);
  const first = claimWords('note-1', 100);
  expect(await first.words).toBe('one');
  const areSecondStored = offerWords('note-1', Promise.resolve('two'), isClosing);
  first.confirm();
  expect(await areFirstStored).toBe(true);
  const second = claimWords('note-1', 100);
  expect(await second.words).toBe('two');
  second.confirm();
  expect(await areSecondStored).toBe(true);
});
