import { expect, it } from 'vitest';
import { todoRecord } from '../../../common/testRecords';
import { describeInTimeZones } from '../../../common/testTimeZones';
import { htmlToMarkdown } from '../htmlToMarkdown';
import { decodeDescription, findHtml } from './description';
import { convertEventToTodo, convertTodoToEvent, shouldUpdateLocal } from './events';

const now = new Date('2025-11-20T23:30:00Z');

it('carries flags and tags in the description', () => {
  const described = { description: 'x', is_important: 1, is_urgent: 1, tags: 'a,b' } as const;
  const { description } = convertTodoToEvent(todoRecord({ id: 1, ...described }));
  expect(description).toBe('[重要][紧急][标签:a,b]\nx');
  expect(decodeDescription(description)).toEqual(described);
  expect(convertTodoToEvent(todoRecord({ id: 1, description: ' ', tags: ' ' })).description).toBe('');
});

// Only tokens at the very beginning count. In the last row the first tag token ends at the first
// closing bracket, so its tag is "[重要" and no flag is set; the second tag token is dropped, and
// the line break ends the tokens, which leaves [紧急] as text.
it.each([
  ['[紧急]', { description: '', is_urgent: 1 }],
  [' see [重要] ', { description: 'see [重要]', is_important: 0 }],
  ['[标签:[重要][标签:b]\n[紧急]', { description: '[紧急]', tags: '[重要', is_important: 0, is_urgent: 0 }],
])('reads the description %j', (text, expected) => {
  expect(decodeDescription(text)).toMatchObject(expected);
});

it.each([
  ['<ul><li>预算</li><li>2*3*4</li></ul>', '- 预算\n- 2\\*3\\*4'],
  ['议程<br>\n<b>预算</b>\n人员', '议程  \n**预算**  \n人员'],
  ['R&amp;D：A<B 且 B>C', 'R&D：A\\<B 且 B>C'],
  ['<p>[重要]<br>[会议](app://note/a-b)</p>', '[会议](app://note/a-b)'],
])("reads %j from Google's editor", (text, description) => {
  // findHtml answers nothing for plain text, so each row needs a tag or an entity, or the
  // description would come out empty.
  const read = decodeDescription(text, (written) => htmlToMarkdown(findHtml(written) ?? ''));
  expect(read).toMatchObject({ description, is_important: text.includes('[重要]') ? 1 : 0 });
});

describeInTimeZones('the times of an event', (zone) => {
  // These are winter offsets, which fit the November dates below. A zone that isn't listed has to
  // be at UTC then.
  const offset = { 'Asia/Shanghai': '+08:00', 'America/New_York': '-05:00', 'Europe/Berlin': '+01:00' }[zone];
  const at = (hour: number) => ({
    dateTime: `2025-11-11T${hour}:00:00${offset ?? '+00:00'}`,
    timeZone: 'Asia/Shanghai',
  });
  // Months count from 0, so 10 is November. The hour is local to the zone under test, as in at().
  const iso = (hour: number) => new Date(2025, 10, 11, hour).toISOString();

  it.each([
    [null, null, 0, { date: '2025-11-20' }, { date: '2025-11-20' }],
    ['2025-11-12', null, 0, { date: '2025-11-12' }, { date: '2025-11-12' }],
    ['2025-11-12', '2025-11-14T00:00:00.000Z', 0, { date: '2025-11-12' }, { date: '2025-11-14' }],
    [iso(14), null, 1, at(14), at(15)],
    ['2025-11-11 14:00:00', iso(18), 1, at(14), at(18)],
    ['2025-11-11T14:00:00', 'some day', 1, at(14), at(15)],
    ['some day', null, 1, { date: '2025-11-20' }, { date: '2025-11-20' }],
    // The due date was moved, and the end date stayed behind.
    ['2025-11-12', '2025-11-10', 0, { date: '2025-11-12' }, { date: '2025-11-12' }],
    [iso(14), iso(10), 1, at(14), at(15)],
  ] as const)('are written for %s to %s', (due_date, end_date, has_time, start, end) => {
    const event = convertTodoToEvent(todoRecord({ id: 1, due_date, end_date, has_time }), now);
    expect([event.start, event.end]).toEqual([start, end]);
  });

  it.each([
    [{ start: { date: '2025-11-12' }, end: { date: '2025-11-13' } }, ['2025-11-12', '2025-11-13', 0, 'todo']],
    [{ start: at(14) }, [iso(14), iso(15), 1, 'event']],
    [{}, ['2025-11-20', null, 0, 'todo']],
  ])('are read from %j', (times, expected) => {
    const todo = convertEventToTodo({ id: 'e', ...times }, undefined, now);
    expect([todo.due_date, todo.end_date, todo.has_time, todo.item_type]).toEqual(expected);
  });

  it.each([
    ['2025-11-11 06:00:00', '2025-11-11T06:00:05.000Z', false],
    ['2025-11-11 06:00:00', '2025-11-11T06:00:05.001Z', true],
    ['2025-11-11 06:00:06', '2025-11-11T06:00:00.000Z', false],
    ['never', '2025-11-11T06:00:00.000Z', true],
  ])('decide between a todo of %s and an event of %s', (updated_at, updated, eventWins) => {
    expect(shouldUpdateLocal(todoRecord({ id: 1, updated_at }), { id: 'e', updated })).toBe(eventWins);
  });
});
