/*
 * Starts the module anew for each case, with chosen words and times in local storage and in a fake
 * core, and checks which side wins. The later time decides, and an empty text counts as words that
 * were sent. The last test follows typed words on their way to the core.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { startFakeCore } from '../api/fakeCore';

const KEY = 'zezar-waiting-words:quick note';

beforeEach(() => {
  localStorage.clear();
  // `regainUnsent` begins when its module is imported, so each start needs a fresh import after
  // both sides are filled.
  vi.resetModules();
});

/** What a place shows after a start, with what the browser and the core still have of it. */
async function start(here: readonly [text: string, at: number], core: readonly [text: string, at: number]) {
  if (here[0]) localStorage.setItem(KEY, here[0]);
  // Without this entry the time reads as 0, and whatever the core has from a later time wins.
  if (here[1]) localStorage.setItem(`zezar-unsent-since:${KEY}`, `${here[1]}`);
  const fake = startFakeCore({
    'system:get-unsent-words': () => [{ key: KEY, text: core[0], at: core[1] }],
    'system:keep-unsent-words': () => ({ success: true, data: undefined }),
  });
  const { regainUnsent } = await import('./unsentItems');
  const { flushEditorSaves } = await import('./saving/saveBarrier');
  const words = await import('./waitingWords');
  return { ...fake, ...words, regainUnsent, flushEditorSaves };
}

it.each([
  ['what the browser has lost', ['', 0], ['idea', 5], 'idea'],
  ['later words than the browser has', ['id', 4], ['idea', 5], 'idea'],
  ['no words that the browser still has after they were sent', ['idea', 4], ['', 5], ''],
  ['no earlier words', ['an idea', 6], ['idea', 5], 'an idea'],
  ['no words that were sent since', ['', 6], ['idea', 5], ''],
] as const)('takes from the core %s', async (_what, here, core, shown) => {
  const { readWaitingWords, regainUnsent } = await start(here, core);
  await regainUnsent;
  expect(readWaitingWords('quick note')).toBe(shown);
});

it('leaves what is typed before the core answers, and tells the core of it after a pause or when the page is saved', async () => {
  const { readWaitingWords, keepWaitingWords, regainUnsent, asked, flushEditorSaves } = await start(
    ['', 0],
    ['idea', 5],
  );
  const told = () => asked('system:keep-unsent-words').map(([words]) => words);
  // Typing stamps the words with the present time, far above the 5 of 'idea', so the core's words
  // can't replace them.
  for (const text of ['n', 'ne', 'new']) keepWaitingWords('quick note', text);
  await regainUnsent;
  expect(readWaitingWords('quick note')).toBe('new');
  expect(told()).toEqual([]);
  // Three letters make one message, since only the latest words of a key wait for the 500 ms to
  // pass.
  await expect.poll(told).toEqual([{ key: KEY, text: 'new', at: expect.any(Number) }]);

  keepWaitingWords('quick note', 'newer');
  await flushEditorSaves();
  expect(told().slice(1)).toMatchObject([{ text: 'newer' }]);
  keepWaitingWords('quick note', '');
  // An emptied text is sent without the pause, so nothing is awaited here.
  expect(told().slice(2)).toMatchObject([{ text: '' }]);
});
