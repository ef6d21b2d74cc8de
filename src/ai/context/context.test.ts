/*
 * Checks the context code from keywords and scores up to a whole package. The clock stands at noon
 * UTC on 10 May 2026 in each test, so ages and due dates come out the same on every run, and real
 * timers and the environment return afterwards. Notes from the helper are old and blank unless a
 * test says otherwise, which keeps recency and chance hits out of the scores.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { noteRecord, todoRecord } from '../../../common/testRecords';
import type { NoteRecord } from '../../../common/types/notes/note';
import { toPageNote } from '../../store/main/notes/noteList';
import { ageLabels } from './ages';
import { buildChatContextPackage } from './buildChatContextPackage';
import { findRelatedTodos, findUrgentTodos, todoDueStatus } from './contextTodos';
import { detectContextScope } from './detectContextScope';
import { extractKeywords } from './keywords';
import { describeRelation } from './panel/clueTexts';
import { findRelatedNotes, scoreRelatedNote } from './relatedNotes';

/**
 * Far more than 54 days before the fake clock, the age at which the recency bonus of 1.2 points
 * has run down to 0.
 */
const OLD = '2020-01-01 00:00:00';
const note = (id: number, fields: Partial<NoteRecord>) =>
  toPageNote(noteRecord({ id, title: '', content: '', updated_at: OLD, ...fields }));

beforeEach(() => {
  vi.useFakeTimers({ now: new Date('2026-05-10T12:00:00Z') });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllEnvs();
});

// In the first text, "the" and 这个 are stop words, "a" and 字 are too short, and "café" has a letter
// outside a-z. The second shows that Latin words come first wherever they stand, and that six
// characters stay whole. Seven are split into six pairs.
it.each([
  ['The ab-a café 这个 字', ['ab']],
  ['一二三四五六 Rust', ['rust', '一二三四五六']],
  ['一二三四五六七', ['一二', '二三', '三四', '四五', '五六', '六七']],
])('finds the keywords of %j', (text, keywords) => {
  expect(extractKeywords(text)).toEqual(keywords);
});

// In the fourth row aa and bb hit the title for 6 points, and only cc counts in the content, for
// 0.9. In the fifth, seven words match but six count, giving 5.4, and three are named. The last
// two score nothing: a fresh time alone is no relation, and a note isn't related to itself.
it.each<[Partial<NoteRecord>, number, string[]]>([
  [{ tags: '旅行,别的' }, 6, ['同标签：旅行']],
  [{ tags: '旅行', updated_at: '2026-05-10 12:00:00' }, 7.2, ['同标签：旅行', '最近更新']],
  [{ title: '京都行程草稿' }, 6, ['标题高度相近']],
  [{ title: 'AA bb', content: 'aa cc' }, 6.9, ['标题命中：aa、bb', '内容命中：cc']],
  [{ content: 'aa bb cc dd ee ff gg' }, 5.4, ['内容命中：aa、bb、cc']],
  [{ updated_at: '2026-05-10 12:00:00' }, 0, []],
  [{ id: 1, tags: '旅行' }, 0, []],
])('scores %j with %d', (fields, score, reasons) => {
  const current = note(1, { title: '京都行程', tags: '旅行' });
  const relevance = scoreRelatedNote(note(2, fields), 'aa bb cc dd ee ff gg', current);
  expect(relevance).toEqual({ score: expect.closeTo(score), reasons });
});

it('relates whiteboards by what is written on them, and describes them to the model', () => {
  const board = (id: number, text: string) => {
    const elements = [{ id: 'e1', type: 'text', width: 10, height: 10, fontSize: 20, text }];
    const content = JSON.stringify({ elements, appState: {} });
    return note(id, { note_type: 'whiteboard', content, updated_at: '2026-05-10 00:00:00' });
  };
  // Board 3 has the five words of board 1 in another order. That gives 4.5 points, and the recency
  // of nearly 1.2 lifts it over the 5.5 needed. Board 2 shares no word, so it must stay out
  // although it is just as fresh.
  const notes = [
    board(1, '服务 网关 缓存 队列 存储'),
    board(2, '晚饭'),
    board(3, '存储 队列 缓存 网关 服务'),
  ];
  expect(findRelatedNotes({ notes, selectedNoteId: '1' })).toMatchObject([
    { id: 3, excerpt: expect.stringMatching(/^画布摘要:\n/) },
  ]);
});

it('names the reasons briefly', () => {
  const reasons = ['同标签：a：b', '标题命中：京都', '最近更新'];
  expect(describeRelation({ reasons, timeLabel: '昨天' })).toBe('#a：b · 标题相关 · 最近更新 · 昨天');
});

// 17:00 UTC on 9 May is 01:00 on 10 May in Shanghai, but 10:00 on 9 May in Los Angeles. The fake
// clock shows 10 May in both, so the same due time is overdue by no days or by one.
describe.each([
  ['Asia/Shanghai', '今天已过期'],
  ['America/Los_Angeles', '已过期 1 天'],
])('in %s', (zone, label) => {
  beforeEach(() => void vi.stubEnv('TZ', zone));

  it('takes the day of a due time from the local calendar', () => {
    expect(todoDueStatus({ due_date: '2026-05-09T17:00:00.000Z' }).label).toBe(label);
  });

  it.each([
    ['2026-05-10 11:00:00', '今天', ''],
    ['2026-05-09 11:00:00', '昨天', ''],
    ['2026-04-25 11:00:00', '2 周前', ''],
    ['2025-11-01 11:00:00', '6 个月前', '较旧，可能过时'],
    [OLD, '6 年前', '很旧，需谨慎使用'],
    ['不是时间', '时间未知', ''],
  ])('calls %s %s', (updatedAt, timeLabel, stalenessLabel) => {
    expect(ageLabels({ updatedAt })).toEqual({ timeLabel, stalenessLabel });
  });
});

it('picks the todos that press, and those that fit a text', () => {
  vi.stubEnv('TZ', 'UTC');
  const todos = [
    todoRecord({ id: 1, due_date: '2026-05-17' }),
    todoRecord({ id: 2, due_date: '2026-05-18', is_important: 1 }),
    todoRecord({ id: 3, due_date: '2026-05-01' }),
    todoRecord({ id: 4, due_date: '2026-05-10', is_completed: 1 }),
    todoRecord({ id: 5, content: '订京都的酒店' }),
    todoRecord({ id: 6 }),
  ];
  expect(findUrgentTodos({ todos }).map(({ timeLabel }) => timeLabel)).toEqual(['已过期 9 天', '7 天后到期']);
  expect(findRelatedTodos(todos, '京都，行程', 3).map(({ id }) => id)).toEqual([2, 5, 1]);
});

// The selected note is 1 throughout. Another note on the page gets nothing, and in the chat panel
// even the matching note isn't taken as shown.
it.each([
  ['floating_panel', 'notes', '1', '', 'currentNote relatedNotes'],
  ['floating_panel', 'notes', '2', '', ''],
  ['floating_panel', 'calendar', null, '', 'todos'],
  ['chat_panel', 'notes', '1', '总结', ''],
  ['chat_panel', 'ai', null, 'Look in My Notes', 'relatedNotes'],
  ['chat_panel', 'ai', null, '未完成的那些任务', 'todos'],
] as const)('%s over %s with note %s asked %j gets %j', (scene, view, noteId, query, parts) => {
  const location = { view, label: '', noteId };
  // Memories are switched on in every case, so they are left out of the comparison.
  const { memories, ...enabled } = detectContextScope({
    scene,
    location,
    query,
    selectedNoteId: 1,
  }).contextEnabled;
  expect(
    Object.entries(enabled)
      .flatMap(([part, isOn]) => (isOn ? part : []))
      .join(' '),
  ).toBe(parts);
});

it('packs the open note and where the user is, also when the todos cannot be had', async () => {
  const context = await buildChatContextPackage({
    readNotes: async () => [note(1, { content: '正文', tags: 'a,b' })],
    scene: 'floating_panel',
    selectedNoteId: 1,
    location: { view: 'notes', label: '笔记', noteId: '1' },
    query: '我的待办',
  });
  expect(context).toEqual({
    currentNote: expect.objectContaining({ content: '正文', tags: 'a,b', visible: true }),
    location: { view: 'notes', label: '笔记', noteOpen: true },
  });
});
