/*
 * Checks the timeline's model from raw records to the days that are drawn: reading times, grouping
 * by day, making items, putting edited text back between media lines, filtering and paging.
 * Records come from shared builders and pass through the real functions, so most cases name only
 * the fields that matter to them. Tests that depend on the present either set the system time or
 * hand in a fixed moment.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import { noteRecord, todoRecord } from '../../../../common/testRecords';
import { describeInTimeZones } from '../../../../common/testTimeZones';
import type { NoteRecord } from '../../../../common/types/notes/note';
import { toPageNote } from '../../../store/main/notes/noteList';
import type { TimelineFilter } from '../../../store/main/timelineFilter';
import { useStore } from '../../../store/useStore';
import { findOlderPage, pickDrawnDays } from '../feed/feedWindow';
import { buildTimelineItems, noteToTimelineItem } from './buildTimelineItems';
import { filterItems, isFilterActive } from './filterItems';
import { replaceText, splitMediaLines } from './noteMedia';
import { groupItemsByDay, timestampMs, todoTimelineTime } from './timelineTimes';

const note = (fields: Partial<NoteRecord>) => toPageNote(noteRecord({ id: 1, ...fields }));
/**
 * A date with a time but no zone is read as local, so the expected value moves with the time zone
 * under test.
 */
const utc = (localTime: string) => new Date(localTime).toISOString();

// The grouping test sets the system time, which would otherwise stay set for the tests after it.
afterEach(() => void vi.useRealTimers());

describeInTimeZones('times on the timeline', () => {
  // All three are the same moment: a time without a zone counts as UTC, a blank in front does no
  // harm, and 16:00 at +08:00 is 08:00 UTC.
  it.each(['2024-05-03 08:00:00', ' 2024-05-03T08:00:00.000', '2024-05-03T16:00:00+08:00'])(
    'reads %s',
    (text) => {
      // Months count from 0 here, so 4 is May.
      expect(timestampMs(text)).toBe(Date.UTC(2024, 4, 3, 8));
    },
  );

  // A due date without a time means local midnight, one with a time but no zone is local too, and
  // one with Z is taken as written. A time of completion goes before the due date, and a due date
  // that can't be read gives way to updated_at.
  it.each([
    [{ due_date: '2026-03-08' }, utc('2026-03-08T00:00')],
    [{ due_date: '2026-03-08T09:30:00' }, utc('2026-03-08T09:30')],
    [{ due_date: '2026-03-08T09:30:00.000Z' }, '2026-03-08T09:30:00.000Z'],
    [{ due_date: '2026-03-08', completed_at: '2026-03-01 10:00:00' }, '2026-03-01T10:00:00.000Z'],
    [{ due_date: 'soon', updated_at: '2026-03-02 10:00:00' }, '2026-03-02T10:00:00.000Z'],
  ])('places the todo %o', (fields, time) => {
    expect(new Date(todoTimelineTime(todoRecord({ id: 1, ...fields }))).toISOString()).toBe(time);
  });

  // In 2026 the clocks change on 8 March in the United States and on 29 March in the European
  // Union. Such a day lasts 23 hours, so counting days in steps of 24 hours could put a record
  // under the wrong label.
  it.each([8, 29])('groups by local days around the clock change of March %i', (day) => {
    const at = (days: number, hours: number, minutes = 0) => new Date(2026, 2, day + days, hours, minutes);
    vi.setSystemTime(at(0, 12));
    // The second and third times are one minute apart but belong to different days, as do the last
    // two.
    const times = [at(-2, 12), at(-1, 23, 59), at(0, 0), at(0, 23, 59), at(1, 0)];
    const notes = times.map((time, id) => note({ id, updated_at: time.toISOString() }));
    // Handed in backwards, so the expected order can only come from the sorting.
    const groups = groupItemsByDay(buildTimelineItems(notes.toReversed(), []));
    expect(groups.map(({ label, items }) => `${label} ${items.length}`)).toEqual([
      `2026年3月${day - 2}日 1`,
      '昨天 1',
      '今天 2',
      '明天 1',
    ]);
  });
});

describe('the item of a note', () => {
  // The deleted text counts nowhere: the two shapes and the one text left give the 3 elements, 1
  // text and 2 shapes expected below.
  const scene = {
    elements: [
      { type: 'rectangle' },
      { type: 'ellipse' },
      { type: 'text', text: '计划' },
      { type: 'text', text: '删了', isDeleted: true },
    ],
  };
  // Each row holds the fields of a note and the part of its item that matters. Among the rules
  // covered: a placeholder title counts as none, a body that repeats the title is dropped, and
  // front matter isn't shown. Of 221 characters the body keeps 220 and adds dots, while fullBody
  // keeps them all. Embeds inside fenced, indented or inline code are no media, and a broken
  // whiteboard still gets a text.
  it.each<[Partial<NoteRecord>, object]>([
    [
      { title: '无标题', content: '买牛奶' },
      { title: '', body: '买牛奶' },
    ],
    [
      { title: '买牛奶', content: '**买牛奶**' },
      { title: '买牛奶', body: '' },
    ],
    [{}, { title: '无标题笔记' }],
    [{ content: '---\ntag: 日记\n---\n买牛奶' }, { fullBody: '买牛奶' }],
    [{ content: '长'.repeat(221) }, { body: `${'长'.repeat(220)}...`, fullBody: '长'.repeat(221) }],
    [
      { title: '语音记录', content: '![录音](audio/rec_1.ogg)' },
      { title: '', body: '', badges: ['语音'], audios: ['audio/rec_1.ogg'] },
    ],
    [
      { content: '![](attachments/ab12.pdf)' },
      { badges: ['附件'], files: [{ label: 'ab12.pdf', url: 'attachments/ab12.pdf' }] },
    ],
    [
      { content: '![a](attachments/a.PNG) ![b](<images/b (1).png> "b") ![c](data:image/png;base64,AA)' },
      { body: '', images: ['attachments/a.PNG', 'images/b (1).png'], files: [] },
    ],
    [
      {
        content:
          '``` ` ```\n\n````\n```\n![](https://a.example/)\n```\n````\n\n    ![](b.png)\n\n`![](c.png)`',
      },
      { images: [], badges: [] },
    ],
    [
      { content: '见 [`v2` 周报](app://note/abc)[规格](<file:///a b.pdf>) [网](https://a.example)' },
      {
        body: '见 [附件] 规格 网',
        references: [{ label: '`v2` 周报', kind: 'note' }],
        files: [{ url: 'file:///a b.pdf' }],
      },
    ],
    [
      { note_type: 'whiteboard', content: JSON.stringify(scene) },
      {
        title: '画布笔记',
        body: '计划',
        fullBody: '3 个元素，1 段文字，2 个图形',
        whiteboardPreviewUrl: 'app://images/whiteboard-preview/note-1.png?t=2025-03-01%2008%3A00%3A00',
      },
    ],
    [
      { note_type: 'whiteboard', content: '{broken' },
      { body: '画布内容', fullBody: '画布内容' },
    ],
  ])('reads note %#', (fields, expected) => {
    // Compares only the fields named in the row, so a field left out there isn't checked.
    expect(noteToTimelineItem(note(fields))).toMatchObject(expected);
  });

  it('of a todo shows its description without markup, and keeps that for copying', () => {
    // The link to a website shrinks to its label, and the line that is only a local link is
    // missing from the body.
    const description = '去 [店](https://a.example)\n\n[周报](app://note/abc)';
    const [item] = buildTimelineItems([], [todoRecord({ id: 1, description })]);
    expect(item).toMatchObject({ body: '去 店', fullBody: description });
  });

  it('is made anew only for a new record, and comes before a todo of the same moment', () => {
    const notes = [note({ id: 1 }), note({ id: 2 })];
    const before = buildTimelineItems(notes, [todoRecord({ id: 1 })]);
    // The copy made by with() shares the first record and replaces the second, so only the first
    // can come from the kept items.
    const after = buildTimelineItems(notes.with(1, note({ id: 2, content: '新' })), []);
    expect(before.map(({ id }) => id)).toEqual(['note-1', 'note-2', 'todo-1']);
    // Here includes compares by identity: an equal but newly made item would give false.
    expect(after.map((item) => before.includes(item))).toEqual([true, false]);
  });

  it('takes for a media line only one with a single embed or local link', () => {
    // The middle line alone would be a media line; inside the fence it must stay text.
    const code = ['```', '![a](images/a.png)', '```'];
    const text = [
      '看 ![a](images/a.png)',
      ...code,
      '![a](images/a.png)![b](images/b.png)',
      '[网](https://a.example)',
    ];
    // Blanks around the embed are allowed, and are handed back as they were.
    const media = [' ![a](images/a.png) ', '[周报](app://note/abc)'];
    expect(splitMediaLines([media[0], ...text, media[1]].join('\n'))).toEqual({
      text: text.join('\n'),
      media,
    });
  });
});

describe('another text between the media lines', () => {
  const [lake, temple] = ['![湖](images/a.png)', '[周报](app://note/b)'];
  // The places in this list are the keys of the changes below: 0, 4 and 8 are the lines of text, 2
  // and 6 the media.
  const trip = ['到了杭洲', '', lake, '', '去了灵隐寺', '', temple, '', '回家'];
  // The edited text has no media lines. Where one stood, the blank lines before and after it meet,
  // hence the three line breaks in a row.
  it.each([
    ['two corrected lines', '到了杭州\n\n\n去了灵隐寺\n\n\n回家了', { 0: ['到了杭州'], 8: ['回家了'] }],
    ['a new line', '到了杭洲\n下雨\n\n\n去了灵隐寺\n\n\n回家', { 0: ['到了杭洲', '下雨'] }],
    ['a new first line', '游记\n到了杭洲\n\n\n去了灵隐寺\n\n\n回家', { 0: ['游记', '到了杭洲'] }],
    ['a line that goes', '到了杭洲\n\n\n\n\n回家', { 4: [] }],
  ])('keeps their places beside %s', (_what, text, changed: Record<number, string[]>) => {
    // An empty list removes its line, since only a missing entry falls back to the old one, and a
    // list of two adds a line.
    const expected = trip.flatMap((line, at) => changed[at] ?? [line]).join('\n');
    expect(replaceText(trip.join('\n'), text)).toBe(expected);
  });

  it('never loses one', () => {
    // No text at all, a single line, and more lines than the old text has without its media: none
    // shares a line of words with it, so no neighbour is left to tell where the media belong.
    for (const text of ['', '全新的', 'a\nb\nc\nd\ne\nf\ng\nh']) {
      const { media, ...rest } = splitMediaLines(replaceText(trip.join('\n'), text));
      expect([media, rest.text]).toEqual([[lake, temple], text]);
    }
  });
});

describe('the feed', () => {
  const now = new Date('2026-06-15T12:00').getTime();
  // Steps of 24 hours back from noon; 0.1 is 2.4 hours, thus 09:36 of the same day.
  const daysAgo = (days: number) => new Date(now - days * 86_400_000).toISOString();
  const items = buildTimelineItems(
    [
      note({ id: 1, updated_at: daysAgo(8), content: '![合同.png](images/a.png)', tags: '时间轴' }),
      note({ id: 2, updated_at: daysAgo(6), content: 'Plan', tags: '时间轴,工作' }),
      note({
        id: 3,
        updated_at: daysAgo(5),
        note_type: 'whiteboard',
        content: JSON.stringify({
          elements: ['a', 'b', 'c', '预算表'].map((text) => ({ type: 'text', text })),
        }),
      }),
    ],
    [
      todoRecord({ id: 4, is_completed: 1, completed_at: daysAgo(0.1), due_date: '2026-07-01' }),
      todoRecord({
        id: 5,
        sync_id: 'p',
        due_date: '2026-06-15',
        description: '应在**六十天**内\n[上线清单](app://note/a)',
      }),
      todoRecord({ id: 6, due_date: '2026-06-20' }),
    ],
    [todoRecord({ id: 7, parent_todo_id: 'p', content: '订酒店' })],
  );

  it.each<[Partial<TimelineFilter>, number[]]>([
    [{}, [1, 2, 3, 5, 4]],
    [{ showFuture: true }, [1, 2, 3, 5, 4, 6]],
    [{ showCompleted: false }, [1, 2, 3, 5]],
    [{ dateRange: 'week' }, [2, 3, 5, 4]],
    [{ dateRange: 'today', showFuture: true }, [5, 4]],
    [{ types: ['note'] }, [1, 2]],
    [{ tags: ['工作', '别的'] }, [2]],
    [{ quickMode: 'open' }, [5]],
    [{ quickMode: 'media' }, [1]],
    [{ quickMode: 'inbox' }, [1, 3, 5, 4]],
    [{ search: '图片' }, [1]],
    [{ search: ' pLAN ' }, [2]],
    [{ search: '#工作 plan' }, [2]],
    [{ search: '合同' }, [1]],
    [{ search: '预算表' }, [3]],
    [{ search: '六十天内' }, [5]],
    [{ search: '酒店' }, [5]],
    [{ search: '上线 ＃' }, []],
    [{ search: '上线清单' }, [5]],
    [{ search: '＃工作' }, [2]],
  ])('is narrowed by %o', (change, ids) => {
    // Starts from the store's own defaults, so this also checks that the filter a user begins with
    // doesn't count as active.
    const filter = { ...useStore.getState().timelineFilter, ...change };
    expect(filterItems(items, filter, now).map(({ rawId }) => rawId)).toEqual(ids);
    expect(isFilterActive(filter)).toBe(Object.keys(change).length > 0);
  });

  it('draws whole days, and reaches the older ones also past a day that is longer than a page', () => {
    // Only the number of items matters for paging, so one item fills all places.
    const day = (key: string, length: number) => ({ key, label: '', items: Array(length).fill(items[0]) });
    const groups = [day('a', 5), day('b', 100), day('c', 30), day('d', 300), day('e', 1)];
    const drawnFrom = (keptDay?: string) =>
      pickDrawnDays(groups, keptDay)
        .map(({ key }) => key)
        .join('');
    // A page is 120 items. From the end, e leaves 119 missing and d with 300 more than fills it,
    // so the page starts at d; keeping b adds b and c.
    expect([drawnFrom(), drawnFrom('b')]).toEqual(['de', 'bcde']);
    // With d and e drawn, c and b fill the next page with 130 items. With only a left, its 5 items
    // don't fill one, and the page starts at the first day there is.
    expect([2, 4, 5].map((drawn) => findOlderPage(groups, drawn))).toEqual(['b', 'a', undefined]);
  });
});
