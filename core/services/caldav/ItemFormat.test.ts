import { expect, it } from 'vitest';
import { todoRecord } from '../../../common/testRecords';
import { describeInTimeZones } from '../../../common/testTimeZones';
import { followDue } from './dueDates';
import { ItemFormat } from './ItemFormat';

const format = await ItemFormat.load();
const itemWith = (...lines: string[]) =>
  ['BEGIN:VCALENDAR', 'BEGIN:VTODO', 'UID:u', 'SUMMARY:s', ...lines, 'END:VTODO', 'END:VCALENDAR'].join(
    '\r\n',
  );

it('writes these properties and no others', () => {
  const todo = todoRecord({ id: 1, content: 'a', due_date: '2025-11-12 14:00:00', is_urgent: 1 });
  expect(format.write(todo, 'u').trim().split('\r\n')).toEqual([
    ...['BEGIN:VCALENDAR', 'PRODID:-//Zezar//CalDAV Sync//EN', 'VERSION:2.0', 'BEGIN:VTODO', 'UID:u'],
    ...['SUMMARY:a', 'DESCRIPTION:', 'DUE:20251112T140000', 'STATUS:NEEDS-ACTION', 'PRIORITY:9'],
    ...['CATEGORIES:URGENT', 'END:VTODO', 'END:VCALENDAR'],
  ]);
});

it.each([
  ['PRIORITY:0', { isImportant: false }],
  ['PRIORITY:5', { isImportant: true }],
  ['PRIORITY:6', { isImportant: false }],
  ['CATEGORIES:URGENT,home', { isUrgent: true }],
  ['CATEGORIES:home,URGENT', { isUrgent: false }],
  ['STATUS:CANCELLED', { isCompleted: false }],
])('reads %s', (line, expected) => {
  expect(format.read(itemWith(line))).toMatchObject(expected);
});

it('reopens an item wholly, and gives a whole-day start a whole-day DUE', () => {
  const done = itemWith('DTSTART;VALUE=DATE:20251101', 'COMPLETED:20251102T100000Z', 'PERCENT-COMPLETE:100');
  const todo = todoRecord({ id: 1, due_date: '2025-11-12' });
  expect(format.amend(done, todo, ['due_date', 'is_completed']).trim()).toBe(
    itemWith('DTSTART;VALUE=DATE:20251101', 'DUE;VALUE=DATE:20251112', 'STATUS:NEEDS-ACTION'),
  );
});

describeInTimeZones('DUE', () => {
  it.each([
    ['DUE;VALUE=DATE:20251112', '2025-11-12T00:00:00.000Z'],
    ['DUE:20251112T140000Z', '2025-11-12T14:00:00.000Z'],
    ['DUE:20251112T140000', new Date(2025, 10, 12, 14).toISOString()],
    ['DUE;TZID=Asia/Tokyo:20251112T003000', '2025-11-11T15:30:00.000Z'],
    ['DUE;TZID=America/Los_Angeles:20251102T030000', '2025-11-02T11:00:00.000Z'],
    ['DUE;TZID=/other.example/Europe/Paris:20250712T140000', '2025-07-12T12:00:00.000Z'],
    ['DUE;TZID=Nowhere:20251112T140000', new Date(2025, 10, 12, 14).toISOString()],
  ])('%s is %s', (line, instant) => {
    expect(format.read(itemWith(line))?.due?.instant.toISOString()).toBe(instant);
  });

  it.each([
    ['2025-11-12T07:00:00', 'DUE;VALUE=DATE:20251112', '2025-11-12T07:00:00'],
    ['2025-11-12 14:00:00', 'DUE:20251112T140000Z', '2025-11-12T00:00:00.000Z'],
    [null, 'DUE:20251112T140000Z', '2025-11-12T00:00:00.000Z'],
    ['2025-11-12', 'PRIORITY:1', null],
  ])('of a todo due %s with %s gives %s', (own, line, expected) => {
    expect(followDue(own, format.read(itemWith(line))?.due)).toBe(expected);
  });
});
