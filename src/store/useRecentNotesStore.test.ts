/*
 * Exercises the list of recently opened notes through its actions. All tests share one store, so
 * each starts by emptying it and visiting notes 1 to 5, with 1 and 5 pinned.
 */
import { beforeEach, expect, it } from 'vitest';
import { useRecentNotesStore } from './useRecentNotesStore';

const store = () => useRecentNotesStore.getState();
const ids = () => store().recents.map((note) => note.id);

beforeEach(() => {
  store().cleanup([]);
  for (const id of [1, 2, 3, 4, 5]) store().visit(id);
  store().togglePin(1);
  store().togglePin(5);
});

it('keeps the order of the first visits', () => {
  store().visit(2);
  store().visit(null);
  store().visit(6);
  expect(ids()).toEqual([1, 2, 3, 4, 5, 6]);
});

// Closing below 3 drops 4 but spares the pinned 5; an unknown id such as 9 closes nothing. Only
// `remove` takes a pinned note.
it.each([
  ['closeAbove', 3, [1, 3, 4, 5]],
  ['closeAbove', 1, [1, 2, 3, 4, 5]],
  ['closeBelow', 3, [1, 2, 3, 5]],
  ['closeOthers', 3, [1, 3, 5]],
  ['closeOthers', 9, [1, 2, 3, 4, 5]],
  ['remove', 1, [2, 3, 4, 5]],
] as const)('%s(%i) leaves pinned notes and %j', (action, id, left) => {
  store()[action](id);
  expect(ids()).toEqual(left);
});

it('remembers how far a note was read, in steps worth an update', () => {
  const read = (fraction: number) => {
    store().setScrollPercent(2, fraction);
    return store().recents[1]?.scrollPercent;
  };
  // 0.503 is just 0.003 from the kept 0.5 and is ignored; 0.506 is 0.006 away and counts. 1.7 and
  // -1 are clamped to 1 and 0.
  expect([read(0.5), read(0.503), read(0.506), read(1.7), read(-1)]).toEqual([0.5, 0.5, 0.506, 1, 0]);
});
