/*
 * Runs the lists, searches and counts of `NoteDAO` against a test database. Before each test the
 * same six notes are added, four live and two in the trash, and most tests compare the joined
 * titles, so that the order counts too. The cases of word search add one more note each, which has
 * to be the only match.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import type { NoteListOptions } from '../../../common/types/notes/note';
import { NoteDAO } from '../NoteDAO';
import { useTestDatabase } from '../testDatabase';

const manager = useTestDatabase();
const notes = new NoteDAO(manager);

/**
 * Takes one digit only. `add` creates on day 9 - changed, so the note changed on day 2 was created
 * on day 7, and the two sort orders can't be mixed up.
 */
const day = (number: number) => `2026-05-0${number} 08:00:00`;
const titles = (found: readonly { readonly title: string }[]) => found.map((note) => note.title).join(' ');

beforeEach(() => {
  const skipChangeLog = { skipChangeLog: true };
  const add = (title: string, content: string, noteTags: string, category: string, changed: number) =>
    notes.create(
      { title, content, tags: noteTags, category, created_at: day(9 - changed), updated_at: day(changed) },
      skipChangeLog,
    ).id;
  // The pin must move `updated_at` past the fixed days as well: sorted upwards by that time, "b"
  // is expected last.
  notes.togglePin(add('b', 'Apple pie', 'cat,x', 'default', 1));
  // Has "apple" in its tags alone: `search` finds it with the lowest rank, the `search` option of
  // `findAll` doesn't.
  add('d', '苹果', 'apple', '工作', 2);
  add('a', 'none', '', '工作', 4);
  add('apple', 'tree', 'y', 'default', 3);
  const trashed = add('gone', 'apple', 'x', 'trash', 5);
  notes.update(trashed, { is_deleted: 1 }, skipChangeLog);
  const old = add('older', '', '', 'trash', 6);
  notes.update(old, { is_deleted: 1 }, skipChangeLog);
  // Written straight to the table, and after the update, since marking a note as deleted sets
  // `deleted_at` to the current time. The early day puts "older" behind "gone" in the trash.
  manager.getDatabase().prepare('UPDATE notes SET deleted_at = ? WHERE id = ?').run(day(1), old);
});

describe('findAll', () => {
  // By default the pinned "b" leads, then the latest change: "a" (day 4), "apple" (3), "d" (2).
  // `JSON.parse` gets sort words past the type check, and unknown ones must fall back to
  // `updated_at` and downwards.
  const cases: readonly (readonly [options: NoteListOptions, found: string])[] = [
    [{}, 'b a apple d'],
    [{ pinnedFirst: false, sortBy: 'title', sortOrder: 'ASC' }, 'a apple b d'],
    [{ pinnedFirst: false, sortBy: 'created_at' }, 'b d apple a'],
    [JSON.parse('{ "pinnedFirst": false, "sortBy": "content", "sortOrder": "asc" }'), 'd apple a b'],
    [JSON.parse('{ "sortBy": "title; DROP TABLE notes", "sortOrder": "up" }'), 'b a apple d'],
    [{ category: '工作' }, 'a d'],
    [{ category: '', tags: [], search: '' }, 'b a apple d'],
    [{ tags: ['a'] }, 'b d'],
    [{ tags: ['y', 'x'] }, 'b apple'],
    [{ search: 'APPLE' }, 'b apple'],
    [{ search: 'apple', tags: ['y'], category: 'default' }, 'apple'],
    [{ includeDeleted: true, search: 'apple' }, 'b gone apple'],
  ];
  it.each(cases)('%j gives %s', (options, found) => {
    const list = notes.findAll(options);
    expect(titles(list.notes)).toBe(found);
    expect(list.pagination).toEqual({ page: 1, limit: 50, total: list.notes.length, totalPages: 1 });
  });

  // Page 3 of 2 notes each is empty, yet must still report all 4. Page 2 of 3 notes holds one, and
  // 3 + 1 gives the total.
  it.each([
    [1, 2, 'b a', 2],
    [2, 2, 'apple d', 2],
    [2, 3, 'd', 2],
    [3, 2, '', 2],
    [1, 4, 'b a apple d', 1],
  ])('page %i of %i notes each holds %j', (page, limit, found, totalPages) => {
    const list = notes.findAll({ page, limit });
    expect(titles(list.notes)).toBe(found);
    expect(list.pagination).toEqual({ page, limit, total: 4, totalPages });
  });
});

it('ranks the matches of a search', () => {
  const found = notes.search('apple').map((note) => `${note.title} ${note.relevance}`);
  expect(found).toEqual(['apple 3', 'b 2', 'd 1']);
  expect(titles(notes.search('apple', { limit: 1, category: '工作' }))).toBe('d');
  // The underscore is a wildcard of LIKE for any one character, so all four live notes match.
  expect(notes.search('_')).toHaveLength(4);
  // The words may stand in different fields, as "b" does in the title and "Apple" in the content,
  // but none may be missing.
  expect(['apple b', 'b nowhere', 'a%b'].map((text) => titles(notes.search(text)))).toEqual(['b', '', '']);
  expect(titles(notes.search('#cat'))).toBe('b');
  expect(['苹果', '苹_', '果苹'].map((text) => titles(notes.search(text)))).toEqual(['d', 'd', '']);
});

describe('a search in the words of a note', () => {
  // Marks inside a word must not break a match, but a line break does. On a whiteboard only the
  // texts and names of elements count, not their numbers, nor elements that are deleted.
  const cases: readonly (readonly [query: string, content: string | readonly object[], isFound: boolean])[] =
    [
      ['三十天内', '甲方应在**三十天**内付清', true],
      ['在三十天内付', '甲方应在[三十天](<https://a.cn/b_(c)>)内=={yellow}付==清', true],
      ['the editor', 'The <span style="color:#ef4444">Ed</span>*itor*', true],
      ['a_b [1] <c>', String.raw`a\_b \[1\] &lt;c>`, true],
      ['周会纪要', '[[2026 计划|周会]]纪要', true],
      ['三十天内', '三十天\n内', false],
      ['内付清 三十', '甲方应在**三十天**内**付**清', true],
      ['100', [{ type: 'rectangle', width: 100, fillStyle: 'solid' }], false],
      ['solid', [{ type: 'text', text: 'solid', isDeleted: true }], false],
      ['第三季度', [{ type: 'text', text: '第三\n季度', originalText: '第三季度' }], true],
      ['会"议', [{ type: 'frame', name: '会"议' }], true],
    ];
  it.each(cases)('%s in %j: %s', (query, content, isFound) => {
    const note =
      typeof content === 'string'
        ? { content }
        : { content: JSON.stringify({ elements: content }), note_type: 'whiteboard' as const };
    const { id } = notes.create({ title: 'new', ...note });
    const found = isFound ? [id] : [];
    expect(notes.searchIds(query)).toEqual(found);
    // The list gets the first word only, so no note from `beforeEach` may hold that word either.
    expect(notes.findAll({ search: query.split(' ')[0] }).notes.map((note) => note.id)).toEqual(found);
  });
});

it('searches a line of a hundred thousand signs', () => {
  // "ab" stands nowhere in the raw line; it appears only once the marks around the last "a" are
  // gone.
  const { id } = notes.create({ title: 'signs', content: `${'a#'.repeat(100_000)}**a**b` });
  expect(notes.searchIds('ab')).toEqual([id]);
});

it('lists the trash, the pinned and the latest', () => {
  const { notes: trashed, pagination } = notes.findDeleted({ page: 1, limit: 1 });
  expect(titles(trashed)).toBe('gone');
  expect(pagination).toEqual({ page: 1, limit: 1, total: 2, totalPages: 2 });
  expect(titles(notes.findDeleted({ page: 2, limit: 1 }).notes)).toBe('older');
  expect(notes.findDeletedIds()).toHaveLength(2);
  expect(titles(notes.findPinned())).toBe('b');
  expect(titles(notes.findRecent(2))).toBe('b a');
});

it('counts notes', () => {
  // The fifth live note and the third in "default". The category "trash" holds deleted notes only,
  // so 2 categories remain.
  notes.create({ category: 'default' });
  expect(notes.getStats()).toEqual({ total: 5, pinned: 1, deleted: 2, categories: 2 });
  expect(notes.countByCategory()).toEqual([
    { category: 'default', count: 3 },
    { category: '工作', count: 2 },
  ]);
});
