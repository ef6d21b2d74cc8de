/*
 * Runs TagService against a test database and checks its answers, the stored counts and the events
 * it sends out. Before each test the tables are filled with the same four tags, and a new service
 * gets listeners that append to one list, so a test can compare both what was announced and in
 * which order. The static text functions are tested by themselves, without the database.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { TagDAO } from '../../dao/TagDAO';
import { useTestDatabase } from '../../dao/testDatabase';
import { TagService } from './TagService';

const manager = useTestDatabase();

let service: TagService;
let events: (readonly [name: string, payload: unknown])[];

beforeEach(() => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  // The counts are chosen for the tests below: idle is unused, homework leads, and work and
  // Workshop tie at 3, which leaves their order to the name.
  manager.getDatabase().exec(`
    DELETE FROM notes;
    DELETE FROM tags;
    INSERT INTO tags (name, usage_count) VALUES ('work', 3), ('homework', 5), ('idle', 0), ('Workshop', 3);
  `);
  service = new TagService(new TagDAO(manager));
  events = [];
  for (const name of [
    'tags-updated',
    'tags-decreased',
    'tags-cleaned',
    'tags-recalculated',
    'tag-deleted',
  ] as const) {
    service.on(name, (payload: unknown) => events.push([name, payload]));
  }
});

afterEach(() => {
  vi.restoreAllMocks();
});

/**
 * Reads through a DAO of its own, so the tests see what is stored and not what the service
 * answers.
 */
function usage(): Record<string, number> {
  const tags = new TagDAO(manager).findAll();
  return Object.fromEntries(tags.map((tag) => [tag.name, tag.usage_count]));
}

describe('tag texts', () => {
  // Only the ASCII comma separates; the full-width one stays part of a name. Duplicates are kept,
  // and a number counts inside a list but not by itself. Both functions have to agree on each
  // case.
  it.each([
    [' a , b ,, c ', ['a', 'b', 'c']],
    ['a，b', ['a，b']],
    ['a,a', ['a', 'a']],
    [
      [5, ' x ', '', null],
      ['5', 'x'],
    ],
    [5, []],
    ['  ', []],
    [undefined, []],
  ])('%j holds the names %j', (tags, names) => {
    expect(TagService.parseTags(tags)).toEqual(names);
    expect(TagService.normalizeTags(tags)).toEqual(names);
  });

  // Text that is already joined gives an empty string, not itself.
  it.each([
    [['a', ' b ', '', 'a'], 'a,b,a'],
    ['a,b', ''],
  ])('are made of lists only: %j becomes "%s"', (tags, text) => {
    expect(TagService.formatTags(tags)).toBe(text);
  });

  it.each([
    [5, '标签名称不能为空'],
    ['   ', '标签名称不能为空'],
    ['x'.repeat(51), '标签名称不能超过50个字符'],
    ['a,b', '标签名称不能包含逗号'],
  ])('refuse the name %j', (name, error) => {
    expect(TagService.validateTagName(name)).toEqual({ valid: false, error });
  });

  // The length is measured after trimming: 50 characters with a space on either side pass and come
  // back bare. In a list, one bad name makes the whole invalid, yet the good ones are still handed
  // back.
  it('allow names of 50 characters and tell which are too long', () => {
    const longest = 'x'.repeat(50);
    expect(TagService.validateTagName(` ${longest} `)).toEqual({ valid: true, tagName: longest });
    expect(TagService.validateTags(['ok', `${longest}y`])).toEqual({
      valid: false,
      validTags: ['ok'],
      errors: [`标签 "${longest}y": 标签名称不能超过50个字符`],
    });
  });
});

describe('uses', () => {
  // The new tag is created with a count of 1 and its row goes when that falls back to 0, while
  // idle, which was at 0 from the start, stays. Text without any name announces nothing, hence two
  // events for three calls.
  it('are added and taken away one by one, and announced', async () => {
    await service.updateTagsUsage(' work , new');
    expect(usage()).toMatchObject({ work: 4, new: 1 });
    await service.decreaseTagsUsage(['new', 'work']);
    expect(usage()).toEqual({ work: 3, homework: 5, idle: 0, Workshop: 3 });
    await service.updateTagsUsage(' , ');
    expect(events).toEqual([
      ['tags-updated', ['work', 'new']],
      ['tags-decreased', ['new', 'work']],
    ]);
  });

  // Each of the three failures is logged, but only the two that change counts reject; getTagStats
  // resolves with the error in its answer. None of them sends an event.
  it('reject when the database fails, while other operations answer the failure', async () => {
    manager.close();
    await expect(service.updateTagsUsage('a')).rejects.toThrow('数据库未初始化');
    await expect(service.decreaseTagsUsage('a')).rejects.toThrow('数据库未初始化');
    expect(await service.getTagStats()).toEqual({ success: false, error: '数据库未初始化' });
    expect(vi.mocked(console.error).mock.calls.map(([text]) => text)).toEqual([
      '更新标签使用次数失败:',
      '减少标签使用次数失败:',
      '获取标签统计失败:',
    ]);
    expect(events).toEqual([]);
  });
});

describe('the library', () => {
  // Of four tags the popular list drops idle even though the limit has room for it, whereas a
  // blank search suggests all four, with idle last.
  it('leaves unused tags out of the popular ones only', async () => {
    expect(await service.getPopularTags(4)).toMatchObject({ data: { length: 3 } });
    expect(await service.getTagSuggestions(' ')).toMatchObject({
      data: { length: 4, 0: 'homework', 3: 'idle' },
    });
  });

  // The search text is trimmed and its case ignored. Homework leads with 5; at 3 each, Workshop
  // precedes work because capitals sort before small letters.
  it('finds names by a part of them, most used first, then by name', async () => {
    expect(await service.getTagSuggestions(' WORK ')).toEqual({
      success: true,
      data: ['homework', 'Workshop', 'work'],
    });
    expect(await service.searchTags('work', 1)).toMatchObject({
      data: [{ name: 'homework', usage_count: 5 }],
    });
  });

  it('sheds unused tags and can be counted anew', async () => {
    expect(await service.cleanupUnusedTags()).toEqual({ success: true, data: { deletedCount: 1 } });
    manager
      .getDatabase()
      .exec(`INSERT INTO notes (sync_id, title, content, tags) VALUES ('n', '', '', 'work,new')`);
    // The count comes from the notes alone: the one note names work and new, so work falls from 3
    // to 1, new appears, and homework and Workshop vanish.
    expect(await service.recalculateTagUsage()).toEqual({ success: true, data: { updatedCount: 2 } });
    expect(usage()).toEqual({ work: 1, new: 1 });
    expect(events).toEqual([
      ['tags-cleaned', 1],
      ['tags-recalculated', 2],
    ]);
  });

  // The name is trimmed before the lookup, and the event carries the trimmed form. An unknown name
  // fails with data and no error, an invalid one with an error and no data, and neither is
  // announced.
  it.each([
    [' work ', { success: true, data: { deleted: true } }, [['tag-deleted', 'work']]],
    ['unknown', { success: false, data: { deleted: false } }, []],
    ['a,b', { success: false, error: '标签名称不能包含逗号' }, []],
  ])('deletes "%s" by name', async (name, answer, announced) => {
    expect(await service.deleteTag(name)).toEqual(answer);
    expect(events).toEqual(announced);
  });
});
