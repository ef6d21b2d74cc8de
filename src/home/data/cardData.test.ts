import { afterEach, describe, expect, it, vi } from 'vitest';
import { noteRecord, todoRecord } from '../../../common/testRecords';
import type { NoteRecord } from '../../../common/types/notes/note';
import { toPageNote } from '../../store/main/notes/noteList';
import { fitHeatmap, listHeatmapDays } from './heatmap';
import { clipSiteLabel } from './noteFacts';
import { pickForReview, reviewCandidates } from './noteSelections';
import { formatFocusDuration, formatTodoDueLabel, groupUpcoming } from './todoFacts';
import { findTopWords } from './topWords';

const note = (id: number, fields: Partial<NoteRecord>) => toPageNote(noteRecord({ id, ...fields }));
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllEnvs();
});

it('counts pieces of Chinese text, equals in the order of the list, also after an edit', () => {
  const words = (...notes: ReturnType<typeof note>[]) =>
    findTopWords(notes).map(({ word, count }) => word + count);
  // The run of nine characters is expected as two pieces of four, 今天天气 and 很好今天; the single one
  // left over is not counted, nor is 可以.
  const first = note(1, { content: '今天天气很好今天天，可以，读书' });
  const second = note(2, { content: '跑步 读书' });
  expect(words(first, second)).toEqual(['读书2', '今天天气1', '很好今天1', '跑步1']);
  // The edited note keeps its id but loses 读书, whose count must fall from 2 to 1. As its note now
  // comes first, 跑步 leads the equals.
  expect(words({ ...second, content: '跑步' }, first)).toEqual(['跑步1', '今天天气1', '很好今天1', '读书1']);
  // Twenty different words that occur once each, followed by one that occurs twice.
  const many = Array.from({ length: 20 }, (_, index) => `字${String.fromCharCode(0x4e00 + index)}`);
  const top = words(note(3, { content: `${many.join()},最后,最后` }));
  // The list ends at 15 words: the one counted twice, then the first 14 of the twenty.
  expect(top).toEqual(['最后2', ...many.slice(0, 14).map((word) => `${word}1`)]);
});

it('offers old notes with enough text for review, another each day', () => {
  const now = 20_000 * 86_400_000;
  const old = { content: '字'.repeat(21), updated_at: '2020-01-01 00:00:00' };
  // Each fails on one point: 20 characters beside the heading mark where 21 pass, the note type,
  // or an age of 6 days.
  const unfit = [
    note(4, { ...old, content: `# ${'字'.repeat(20)}` }),
    note(5, { ...old, note_type: 'whiteboard' }),
    note(6, { ...old, updated_at: new Date(now - 6 * 86_400_000).toISOString() }),
  ];
  const candidates = reviewCandidates([...unfit, note(1, old), note(2, old), note(3, old)], now);
  // Three shifts in a row must reach all three fit notes, and none of the unfit.
  expect([0, 1, 2].map((shift) => pickForReview(candidates, now, shift)?.id)).toEqual([2, 3, 1]);
});

it.each([
  ['{"source":{"site":"少数派","url":"https://a.example"}}', '少数派'],
  ['{"source":{"url":"https://www.example.org/a"}}', 'example.org'],
  ['{"source":', ''],
])('names the site of %s', (meta, label) => {
  expect(clipSiteLabel(note(1, { meta }))).toBe(label);
});

// 3570 seconds are 59.5 minutes and round up to 60, which must read as an hour and not as "60 分钟".
it.each([
  [89, '1 分钟'],
  [3570, '1 小时'],
  [5400, '1 小时 30 分'],
])('writes %d seconds as %s', (seconds, text) => {
  expect(formatFocusDuration(seconds)).toBe(text);
});

// One zone lies east of UTC and one west. 00:30 in Shanghai is still the day before in UTC, and
// 23:30 in New York is already the day after, so a mix-up of local and UTC days shows.
describe.each(['Asia/Shanghai', 'America/New_York'])('in %s', (zone) => {
  // Sets the zone before the date is built, as the local fields are read in it. Months count from
  // 0, so 2 is March.
  const at = (day: number, hour: number) => {
    vi.stubEnv('TZ', zone);
    return new Date(2026, 2, day, hour, 30);
  };

  it('shows whole weeks of the heatmap up to today', () => {
    const days = listHeatmapDays({}, at(11, 0));
    // 182 days are 26 weeks. New York changes its clocks twice in this span, so steps of 24 hours
    // back from 00:30 would slip by a day.
    expect([days[0]?.date, days.at(-1)?.date, days.length]).toEqual(['2025-09-11', '2026-03-11', 182]);
    expect([0, 100, 150, 1000].map((width) => fitHeatmap(days, width).columns)).toEqual([13, 8, 9, 26]);
    // Eight columns at this width: seven full weeks and the four days from Sunday 8 to Wednesday
    // 11 March, 53 in all.
    expect(fitHeatmap(days, 100).shown).toHaveLength(7 * 7 + 4);
  });

  it('groups the coming week by local day', () => {
    // The ids are the places in this list. Seen from 5 March, id 0 is due today and id 3 on the
    // eighth day, so both fall out; ids 2 and 1 are the first and last half hours of the week.
    const dues = [at(5, 23), at(12, 23), at(6, 0), at(13, 0)];
    const todos = dues.map((due, id) => todoRecord({ id, due_date: due.toISOString() }));
    expect(groupUpcoming(todos, at(5, 12)).map(({ day, todos }) => [day, todos[0]?.id])).toEqual([
      ['2026-03-06', 2],
      ['2026-03-12', 1],
    ]);
  });

  it('tells the hour of today’s todos and the day of earlier ones', () => {
    vi.setSystemTime(at(6, 12));
    const dues = ['2026-03-05', at(5, 23).toISOString(), at(6, 0).toISOString()];
    expect(dues.map((due_date) => formatTodoDueLabel({ due_date }, true))).toEqual(['3/5', '3/5', '00:30']);
  });
});
