/*
 * Runs the bookmark store against the browser's local storage and plays a second window by writing
 * the stored item directly. The store module is loaded once, so its state outlives a test:
 * emptying storage alone would leave the old bookmarks in memory until a storage event makes the
 * store read again.
 */
import { beforeEach, expect, it } from 'vitest';
import { useBookmarkStore } from './useBookmarkStore';

const KEY = 'zezar-bookmarks';
const { addBookmark, removeBookmark, getBookmarks, cleanup } = useBookmarkStore.getState();
const anchors = (noteId: number) => getBookmarks(noteId).map(({ anchorText }) => anchorText);
const stored = () => JSON.parse(localStorage.getItem(KEY) ?? '').state.bookmarks;
const foreign = { id: 'bm_1_0', label: 'there', anchorText: 'there', createdAt: 1 };
const storeElsewhere = (bookmarks: unknown) =>
  localStorage.setItem(KEY, JSON.stringify({ state: { bookmarks } }));
/**
 * Sent by hand because a browser tells only the other pages of a write, not the page that made it.
 */
const hearOfIt = () => window.dispatchEvent(new StorageEvent('storage', { key: KEY }));

beforeEach(() => {
  localStorage.clear();
  hearOfIt();
});

it('keeps one bookmark for one anchor in a note, and no key for a note without any', () => {
  const first = addBookmark(1, { anchorText: 'here' });
  addBookmark(1, { label: 'again', anchorText: 'here' });
  addBookmark(2, { anchorText: 'here' });
  expect(addBookmark(null, { anchorText: 'here' })).toBeNull();
  expect(addBookmark(1, { anchorText: '' })).toBeNull();
  expect(getBookmarks(1)).toEqual([{ ...first, label: 'here' }]);

  removeBookmark(1, first?.id ?? '');
  expect(Object.keys(stored())).toEqual(['2']);
  // Note 1 has no bookmarks left, so keeping only note 1 also drops the key of note 2.
  cleanup([1]);
  expect(stored()).toEqual({});
});

it('loses nothing that another window has stored, even before it hears of it', () => {
  storeElsewhere({ 1: [foreign], 2: [foreign] });
  addBookmark(1, { anchorText: 'here' });
  expect(anchors(1)).toEqual(['there', 'here']);
  expect(stored()[2]).toEqual([foreign]);

  // The stored item replaces the whole state: note 1, missing from it, loses both of its anchors.
  storeElsewhere({ 3: [foreign] });
  hearOfIt();
  expect([anchors(1), anchors(3)]).toEqual([[], ['there']]);
});

it.each([
  ['text', []],
  [{ 1: 'text' }, []],
  [{ 1: [null, { ...foreign, label: {} }, foreign] }, ['there']],
])('ignores what is damaged in %j', (bookmarks, left) => {
  storeElsewhere(bookmarks);
  hearOfIt();
  expect(anchors(1)).toEqual(left);
});
