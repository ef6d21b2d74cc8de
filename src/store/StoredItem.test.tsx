/*
 * Checks how several stores share one item in local storage, and that damaged or foreign content
 * can't spoil a state. The stores are plain zustand ones, without React.
 */
import { beforeEach, expect, it } from 'vitest';
import { createStore } from 'zustand/vanilla';
import { StoredItem } from './StoredItem';

beforeEach(() => localStorage.clear());

/**
 * A field that is null so far, such as order, accepts a stored value of any kind.
 */
const DEFAULTS = { theme: 'system', tabs: ['a'], zoom: 1, order: null as readonly string[] | null };

/** Each window of the program has a store of its own over the same item. */
function openWindow() {
  const item = new StoredItem({ name: 'x' });
  const store = createStore(() => item.layOver(DEFAULTS));
  return { store, ...item.follow(store, (state) => state) };
}

function readStored() {
  return JSON.parse(localStorage.getItem('x') ?? 'null');
}

it('leaves what another window has chosen meanwhile', () => {
  const first = openWindow();
  const second = openWindow();
  first.store.setState({ theme: 'dark' });
  // This store still holds the theme system, but writes only its own zoom and takes dark from the
  // item.
  second.store.setState({ zoom: 2 });
  expect(readStored()).toEqual({ state: { ...DEFAULTS, theme: 'dark', zoom: 2 }, version: 0 });
  expect(openWindow().store.getState()).toMatchObject({ theme: 'dark', zoom: 2 });
});

it('writes nothing for a change that concerns no stored field', () => {
  const item = new StoredItem({ name: 'x' });
  const store = createStore(() => ({ theme: 'system', draft: '' }));
  item.follow(store, ({ theme }) => ({ theme }));
  // The selection is a new object after each change, so its fields must be compared one by one.
  store.setState({ draft: 'a' });
  expect(readStored()).toBeNull();
});

it.each([
  ['text that is no JSON', '{'],
  ['a record without fields', '{"version":1}'],
  ['fields of another kind', '{"state":{"theme":null,"tabs":"a","zoom":[1]}}'],
])('starts with the defaults over %s', (_what, stored) => {
  localStorage.setItem('x', stored);
  expect(openWindow().store.getState()).toEqual(DEFAULTS);
});

it('lets nothing that is stored replace an action', () => {
  // A stored text is of another kind than a function, so layOver drops it.
  localStorage.setItem('x', '{"state":{"save":"text"}}');
  expect(new StoredItem({ name: 'x' }).layOver({ save: () => 1 }).save()).toBe(1);
});
