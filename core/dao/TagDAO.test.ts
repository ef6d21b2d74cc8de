/*
 * Checks the two ways in which TagDAO keeps usage counts, and then its reading and deleting.
 * Single uses are added and subtracted by name, while the full count replaces them with what the
 * notes outside the trash carry. The reading tests insert tags directly, so their counts are
 * independent of any note.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import { TagDAO } from './TagDAO';
import { useTestDatabase } from './testDatabase';

const manager = useTestDatabase();
const tags = new TagDAO(manager);

const readUsage = () => Object.fromEntries(tags.findAll().map((tag) => [tag.name, tag.usage_count]));

const addNote = (text: string | null, isDeleted = 0) =>
  manager.getDatabase().prepare('INSERT INTO notes (tags, is_deleted) VALUES (?, ?)').run(text, isDeleted);

it('adds and takes away single uses', () => {
  tags.updateTagsUsage([' a ', '', 'b']);
  // Names are trimmed, blanks dropped and repeats counted: "a" has 1 from the call before and gets
  // 2 here, which makes 3.
  tags.updateTagsUsage(['a', 'a']);
  expect(readUsage()).toEqual({ a: 3, b: 1 });
  // "b" falls from 1 to 0 and its row goes with it; "unknown" matches no row and isn't created.
  tags.decreaseTagsUsage(['a', 'b', 'unknown']);
  expect(readUsage()).toEqual({ a: 2 });
});

describe('the full count', () => {
  beforeEach(() => {
    tags.updateTagsUsage(['only todos', 'y']);
    manager.getDatabase().prepare("UPDATE tags SET color = '#123456' WHERE name = 'y'").run();
    // "x" occurs in two of these texts, "y" in three and "Y" in one, as case separates tags. Null
    // and empty text add nothing.
    for (const text of ['x,y', 'x, y', 'y,Y', null, '']) addNote(text);
    addNote('x,trash', 1);
  });

  it('takes the live notes for the truth', () => {
    expect(tags.recalculateTagUsage()).toBe(3);
    expect(readUsage()).toEqual({ x: 2, y: 3, Y: 1 });
    // The count updates existing rows in place, so "y" keeps its colour while the new "Y" gets the
    // default.
    expect(tags.searchByName('y').map((tag) => tag.color)).toEqual(['#123456', '#666666']);
  });

  it('needs no index', () => {
    tags.recalculateTagUsage();
    manager.getDatabase().exec('DROP INDEX idx_notes_live_tags');
    addNote('x');
    tags.recalculateTagUsage();
    expect(readUsage()).toEqual({ x: 3, y: 3, Y: 1 });
  });
});

describe('reading', () => {
  beforeEach(() => {
    const insert = manager.getDatabase().prepare('INSERT INTO tags (name, usage_count) VALUES (?, ?)');
    for (const [name, count] of [
      ['work', 5],
      ['homework', 7],
      ['Workshop', 5],
      ['unused', 0],
    ]) {
      insert.run(name, count);
    }
  });
  const names = (found: readonly { readonly name: string }[]) => found.map((tag) => tag.name);

  it('sorts by known columns alone', () => {
    expect(names(tags.findAll({ orderBy: 'name', order: 'ASC' }))).toEqual([
      'Workshop',
      'homework',
      'unused',
      'work',
    ]);
    // The unknown column falls back to usage_count and the lower-case "asc" to DESC, but the limit
    // still holds, which leaves the most used tag.
    const hostile = JSON.parse('{ "orderBy": "name; DROP TABLE tags", "order": "asc", "limit": 1 }');
    expect(names(tags.findAll(hostile))).toEqual(['homework']);
  });

  it('finds names that contain a text', () => {
    // "Workshop" and "work" tie at 5, so the name decides, capitals first.
    expect(names(tags.searchByName(' WORK '))).toEqual(['homework', 'Workshop', 'work']);
    expect(names(tags.searchByName('work', 1))).toEqual(['homework']);
    expect(names(tags.searchByName('  ', 1))).toEqual(['homework']);
  });

  it('counts what is used', () => {
    const { topUsed, ...counts } = tags.getStats();
    expect(counts).toEqual({ total: 4, used: 3 });
    expect(topUsed[0]).toEqual({ name: 'homework', usage_count: 7 });
    expect(topUsed).toHaveLength(3);
  });

  it('deletes tags', () => {
    expect(tags.cleanupUnusedTags()).toBe(1);
    expect(tags.deleteByName(' work ')).toBe(true);
    expect(tags.deleteByName('work')).toBe(false);
    expect(tags.deleteByName('')).toBe(false);
    expect(names(tags.findAll())).toEqual(['homework', 'Workshop']);
  });
});
