import { describe, expect, it, vi } from 'vitest';
import { dueDay } from '../../../common/dueDay';
import { todoRecord } from '../../../common/testRecords';
import { describeInTimeZones } from '../../../common/testTimeZones';
import { formatLocalTime } from '../../utils/time/timeText';
import { followDue } from './dueDates';
import { ITEM_FIELDS, ItemFormat } from './ItemFormat';

/**
 * Loading is asynchronous because the iCalendar library is imported on demand. One instance is
 * enough, since each call parses its text anew.
 */
const format = await ItemFormat.load();
/**
 * The title and UID are there because `read` answers nothing for an item that lacks either. There
 * is no DTSTAMP, so its times are 0 unless a case adds one.
 */
const itemWith = (...lines: string[]) =>
  ['BEGIN:VCALENDAR', 'BEGIN:VTODO', 'UID:u', 'SUMMARY:s', ...lines, 'END:VTODO', 'END:VCALENDAR'].join(
    '\r\n',
  );

it('writes these properties and no others', () => {
  // A time without a zone and an item without a start give a floating DUE, which is why the clock
  // that it was meant by stands below it.
  const todo = todoRecord({ id: 1, content: 'a', due_date: '2025-11-12 14:00:00', is_urgent: 1 });
  expect(format.write(todo, 'u').trim().split('\r\n')).toEqual([
    ...['BEGIN:VCALENDAR', 'PRODID:-//Zezar//CalDAV Sync//EN', 'VERSION:2.0', 'BEGIN:VTODO', 'UID:u'],
    'DTSTAMP:20250301T080000Z',
    ...['SUMMARY:a', 'DESCRIPTION:', 'DUE:20251112T140000'],
    'X-ZEZAR-DUE-CLOCK:14:00:00 Asia/Shanghai',
    ...['STATUS:NEEDS-ACTION', 'PRIORITY:9'],
    ...['CATEGORIES:URGENT', 'END:VTODO', 'END:VCALENDAR'],
  ]);
});

// Priorities 1 to 5 are important; 0 means that none is given. Of the categories just the first
// value is looked at, which is where `writeUrgency` puts URGENT. A time that the library refuses
// to read becomes 0 and doesn't lose the item.
it.each([
  ['PRIORITY:0', { isImportant: false }],
  ['PRIORITY:5', { isImportant: true }],
  ['PRIORITY:6', { isImportant: false }],
  ['CATEGORIES:URGENT,home', { isUrgent: true }],
  ['CATEGORIES:home,URGENT', { isUrgent: false }],
  ['STATUS:CANCELLED', { isCompleted: false }],
  ['DTSTAMP:soon', { changedAt: 0 }],
  ['DTSTAMP:20251112T140000Z', { changedAt: Date.UTC(2025, 10, 12, 14) }],
])('reads %s', (line, expected) => {
  expect(format.read(itemWith(line))).toMatchObject(expected);
});

it.each([
  [
    'a done one that begins on a day',
    { due_date: '2025-11-12', is_completed: 0 },
    ['DTSTART;VALUE=DATE:20251101', 'COMPLETED:20251102T100000Z', 'PERCENT-COMPLETE:100'],
    ['DTSTART;VALUE=DATE:20251101', 'DUE;VALUE=DATE:20251112', 'STATUS:NEEDS-ACTION'],
  ],
  [
    'one that begins a day before',
    { due_date: '2025-11-20' },
    ['DTSTART;VALUE=DATE:20251111', 'DUE;VALUE=DATE:20251112'],
    ['DTSTART;VALUE=DATE:20251119', 'DUE;VALUE=DATE:20251120'],
  ],
  [
    'whole days that end at a time now',
    { due_date: '2025-11-20T15:00:00' },
    ['DTSTART;VALUE=DATE:20251111', 'DUE;VALUE=DATE:20251112'],
    ['DTSTART:20251119T150000', 'DUE:20251120T150000', 'X-ZEZAR-DUE-CLOCK:15:00:00 Asia/Shanghai'],
  ],
  [
    'times that become a whole day',
    { due_date: '2025-11-20' },
    ['DTSTART;TZID=Asia/Shanghai:20251112T150000', 'DUE;TZID=Asia/Shanghai:20251112T170000'],
    ['DTSTART;VALUE=DATE:20251120', 'DUE;VALUE=DATE:20251120'],
  ],
  [
    'one that lasts an hour',
    { due_date: '2025-11-10T11:00:00' },
    ['DTSTART:20251112T100000', 'DURATION:PT1H'],
    ['DTSTART:20251110T100000', 'DUE:20251110T110000', 'X-ZEZAR-DUE-CLOCK:11:00:00 Asia/Shanghai'],
  ],
  [
    'one that would begin after its end',
    { due_date: '2025-11-10' },
    ['DTSTART;VALUE=DATE:20251112'],
    ['DTSTART;VALUE=DATE:20251110', 'DUE;VALUE=DATE:20251110'],
  ],
  [
    'one that is due at the same time as before',
    { due_date: '2025-11-12T14:00:00' },
    ['DUE:20251112T140000'],
    ['DUE:20251112T140000'],
  ],
  [
    'one that is due by the clocks of another zone',
    { due_date: '2025-11-20T21:00:00' },
    ['DUE;TZID=Europe/Berlin:20251112T090000'],
    ['DUE;TZID=Europe/Berlin:20251120T140000'],
  ],
  [
    'a series that has only a start',
    { due_date: '2025-11-07T09:00:00' },
    ['DTSTART:20251104T090000', 'RRULE:FREQ=DAILY;BYDAY=MO,TU,WE,TH,FR'],
    [
      'DTSTART:20251107T090000',
      'RRULE:FREQ=DAILY;BYDAY=MO,TU,WE,TH,FR',
      'DUE:20251107T090000',
      'X-ZEZAR-DUE-CLOCK:09:00:00 Asia/Shanghai',
    ],
  ],
  [
    'a series of whole days that gets a time',
    { due_date: '2025-11-07T15:00:00' },
    ['DTSTART;VALUE=DATE:20251104', 'RRULE:FREQ=DAILY'],
    [
      'DTSTART:20251107T150000',
      'RRULE:FREQ=DAILY',
      'DUE:20251107T150000',
      'X-ZEZAR-DUE-CLOCK:15:00:00 Asia/Shanghai',
    ],
  ],
  [
    'a series whose rule names times and that is due on a whole day',
    { due_date: '2025-11-07' },
    ['DTSTART:20251104T090000', 'DUE:20251104T090000', 'RRULE:FREQ=DAILY;UNTIL=20251130T090000'],
    ['DTSTART:20251107T000000', 'RRULE:FREQ=DAILY;UNTIL=20251130T090000', 'DUE:20251107T000000'],
  ],
  [
    'one with formatted text',
    { description: 'new' },
    ['DESCRIPTION;ALTREP="data:text/html,old":old'],
    ['DESCRIPTION:new'],
  ],
  [
    'a series, of which one occurrence is excluded',
    { is_completed: 1 },
    ['DTSTART:20251103T090000', 'DUE:20251104T090000', 'RRULE:FREQ=WEEKLY;COUNT=5', 'EXDATE:20251110T090000'],
    [
      'DTSTART:20251117T090000',
      'DUE:20251118T090000',
      'RRULE:FREQ=WEEKLY;COUNT=3',
      'EXDATE:20251110T090000',
      'STATUS:NEEDS-ACTION',
    ],
  ],
  [
    'the last of a series',
    { is_completed: 1 },
    ['DUE;VALUE=DATE:20251103', 'RRULE:FREQ=DAILY;UNTIL=20251103'],
    ['DUE;VALUE=DATE:20251103', 'RRULE:FREQ=DAILY;UNTIL=20251103', 'STATUS:COMPLETED'],
  ],
  [
    'a day without its mark',
    { is_completed: 1 },
    ['DUE:20251103'],
    ['DUE;VALUE=DATE:20251103', 'STATUS:COMPLETED'],
  ],
  [
    'one that was half done',
    { is_completed: 1 },
    ['PERCENT-COMPLETE:50', 'STATUS:IN-PROCESS'],
    ['PERCENT-COMPLETE:100', 'STATUS:COMPLETED'],
  ],
  [
    'a series whose next date is only noted',
    { is_completed: 1 },
    [
      'DTSTART:20251103T090000Z',
      'DUE:20251103T100000Z',
      'RRULE:FREQ=DAILY;COUNT=5',
      'X-KDE-LIBKCAL-DTRECURRENCE;VALUE=DATE-TIME:20251104T090000Z',
      'X-KDE-LIBKCAL-DTRECURRENCE;VALUE=DATE-TIME:20251105T090000Z',
    ],
    ['DTSTART:20251106T090000Z', 'DUE:20251106T100000Z', 'RRULE:FREQ=DAILY;COUNT=2', 'STATUS:NEEDS-ACTION'],
  ],
  [
    'a series that never comes again',
    { is_completed: 1 },
    ['DTSTART:20251103T090000', 'RRULE:FREQ=DAILY;BYMONTHDAY=30;BYMONTH=2'],
    ['DTSTART:20251103T090000', 'RRULE:FREQ=DAILY;BYMONTHDAY=30;BYMONTH=2', 'STATUS:COMPLETED'],
  ],
] as const)('amends %s', (_name, change, before, after) => {
  // Just the fields that the case names are written. The others have values in the record as well,
  // and would add lines that no case expects.
  const fields = ITEM_FIELDS.filter((field) => field in change);
  const amended = format.amend(itemWith(...before), todoRecord({ id: 1, ...change }), fields);
  // An amendment stamps the present moment, which no fixed text could match. The line break at its
  // end goes too, as `itemWith` has none.
  expect(amended.trim().replace(/DTSTAMP:.*\r\n/, '')).toBe(itemWith(...after));
});

it('spends little time on the rules of a stranger that never come true', () => {
  const read = (start: string, rule: string) => {
    // Ends the series and opens a changed occurrence of it, which the last END:VTODO of `itemWith`
    // then closes.
    const changed = ['END:VTODO', 'BEGIN:VTODO', 'UID:u', `RECURRENCE-ID:${start}`];
    return format.read(itemWith(`DTSTART:${start}`, `DUE:${start}`, `RRULE:${rule}`, ...changed));
  };
  // The 30th of February never comes, so a plain search for the next date would have no end; the
  // large interval leads far beyond any useful date.
  const rules = [
    'FREQ=DAILY;BYMONTH=2;BYMONTHDAY=30',
    'FREQ=DAILY;INTERVAL=2000000000',
    'FREQ=SECONDLY;BYMONTH=2;BYMONTHDAY=30',
  ];
  /** In milliseconds of work: a busy computer takes longer by the clock. */
  const readAll = () => {
    const start = process.cpuUsage();
    for (const rule of rules) for (let day = 10; day < 20; day++) read(`202501${day}T090000`, rule);
    // The usage is counted in microseconds.
    return process.cpuUsage(start).user / 1000;
  };
  // Three rules with ten starts each make 30 texts, so this allows 500 ms for each, the limit for
  // one reading. The second pass over the same texts has 50 ms for each.
  expect(readAll()).toBeLessThan(15_000);
  expect(readAll()).toBeLessThan(1500);
});

it('knows the clocks of a place better than an item with changes that were given up there decades ago', () => {
  const change = (kind: string, day: string, from: string, to: string, month: number) => [
    ...[`BEGIN:${kind}`, `DTSTART:${day}T020000`, `TZOFFSETFROM:${from}`, `TZOFFSETTO:${to}`],
    ...[`RRULE:FREQ=YEARLY;BYDAY=-3SA;BYMONTH=${month}`, `END:${kind}`],
  ];
  // By this description summer time goes on every year, so 10:00 in July 2025 would be 01:00 UTC.
  // The place itself is at +0800 by then, which makes it 02:00.
  const zone = [
    ...['BEGIN:VTIMEZONE', 'TZID:Asia/Shanghai'],
    ...change('STANDARD', '19860914', '+0900', '+0800', 9),
    ...change('DAYLIGHT', '19870412', '+0800', '+0900', 4),
    'END:VTIMEZONE',
  ];
  const text = itemWith('DUE;TZID=Asia/Shanghai:20250715T100000');
  const described = text.replace('BEGIN:VTODO', [...zone, 'BEGIN:VTODO'].join('\r\n'));
  expect(format.read(described)?.due).toEqual(new Date('2025-07-15T02:00:00.000Z'));
});

it('gives up an item whose time zone or duration never ends', () => {
  const zone = [
    'TZID:Z',
    'BEGIN:STANDARD',
    'DTSTART:19700101T000000',
    'TZOFFSETFROM:+0100',
    'TZOFFSETTO:+0200',
  ];
  const rule = 'RRULE:FREQ=SECONDLY;BYMONTH=2;BYMONTHDAY=30';
  const inZone = itemWith('DUE;TZID=Z:20250110T090000').replace(
    'BEGIN:VTODO',
    ['BEGIN:VTIMEZONE', ...zone, rule, 'END:STANDARD', 'END:VTIMEZONE', 'BEGIN:VTODO'].join('\r\n'),
  );
  expect(() => format.read(inZone)).toThrow('日期规则');
  // A duration matters when a due date is written: `readEnd` adds it to the start to learn how far
  // the end moves. Hence `amend` here, and not `read`.
  const endless = itemWith('DTSTART:20250110T090000', 'DURATION:P999999999999D');
  const todo = todoRecord({ id: 1, due_date: '2025-01-11' });
  expect(() => format.amend(endless, todo, ['due_date'])).toThrow('日期规则');
});

describe('of a series', () => {
  // Closes the VTODO before it and leaves its own open for the next one or for `itemWith`. The ID
  // names the start at 09:00 and not the end at 10:00, or it would match no occurrence. Days need
  // two digits, as they go into the text as they are.
  const occurrence = (day: number, ...lines: string[]) => [
    'END:VTODO',
    'BEGIN:VTODO',
    'UID:u',
    'SUMMARY:s',
    `RECURRENCE-ID:202511${day}T090000`,
    ...lines,
  ];
  const seriesFrom = (day: number) => [
    `DTSTART:202511${day}T090000`,
    `DUE:202511${day}T100000`,
    'RRULE:FREQ=DAILY',
  ];

  // The last number is the day on which the series begins after a tick. With the 10th and 12th
  // done, the 11th is due, and ticking that skips the 12th and leads to the 13th.
  it.each([
    ['the first is done', [occurrence(10, 'STATUS:COMPLETED')], 'DUE:20251111T100000', 12],
    [
      'two are done, not in turn',
      [occurrence(10, 'STATUS:COMPLETED'), occurrence(12, 'STATUS:COMPLETED')],
      'DUE:20251111T100000',
      13,
    ],
    ['the first was moved', [occurrence(10, 'DUE:20251110T180000')], 'DUE:20251110T180000', 11],
  ])('of which %s, the next one is due', (_, changed, due, next) => {
    const text = itemWith(...seriesFrom(10), ...changed.flat());
    expect(format.read(text)?.dueText).toBe(due);
    const ticked = format.amend(text, todoRecord({ id: 1, is_completed: 1 }), ['is_completed']);
    // Start and end have to move together, so that the occurrence still lasts an hour.
    expect(ticked).toContain(seriesFrom(next).slice(0, 2).join('\r\n'));
    // A tick must not complete the series itself, which would end it in every program.
    expect(format.read(ticked)).toMatchObject({ isCompleted: false, dueText: `DUE:202511${next}T100000` });
    // Begins from the unticked text again, so that moving is tried on each kind of present
    // occurrence.
    const moved = format.amend(text, todoRecord({ id: 1, due_date: '2025-11-20T12:00:00' }), ['due_date']);
    expect(format.read(moved)?.dueText).toBe('DUE:20251120T120000');
  });

  it('one that was moved keeps its time of day when the clocks of its zone change', () => {
    const times = ['DTSTART;TZID=Europe/Berlin:20251020T080000', 'DUE;TZID=Europe/Berlin:20251020T090000'];
    // Noon in Berlin on the last day of summer time. The record is already done, but the first
    // amendment writes the due date alone.
    const todo = todoRecord({ id: 1, due_date: '2025-10-25T10:00:00.000Z', is_completed: 1 });
    const moved = format.amend(itemWith(...times, 'RRULE:FREQ=DAILY'), todo, ['due_date']);
    const ticked = format.amend(moved, todo, ['is_completed']);
    const dues = [moved, ticked].map((one) => format.read(one)?.due);
    // Noon is 10:00 UTC on the 25th and 11:00 UTC on the 26th, after the clocks went back. Adding
    // 24 hours would give 11:00 in Berlin.
    expect(dues).toEqual([new Date('2025-10-25T10:00:00.000Z'), new Date('2025-10-26T11:00:00.000Z')]);
  });

  it('one that was moved past others waits for its turn', () => {
    const tick = (text: string) =>
      format.amend(text, todoRecord({ id: 1, is_completed: 1 }), ['is_completed']);
    // The occurrence of the 10th now ends on the 13th at 18:00, so the one of the 11th comes
    // first, and that is the one moved to noon below.
    let text = itemWith(...seriesFrom(10), ...occurrence(10, 'DUE:20251113T180000'));
    const due = () => format.read(text)?.dueText.replace('DUE:202511', '');
    text = format.amend(text, todoRecord({ id: 1, due_date: '2025-11-11T12:00:00' }), ['due_date']);
    const seen = [due()];
    for (let day = 0; day < 4; day++) {
      text = tick(text);
      seen.push(due());
    }
    // The one that was moved comes between the regular ones of the 13th and 14th, by its end and
    // not by its original date.
    expect(seen).toEqual(['11T120000', '12T100000', '13T100000', '13T180000', '14T100000']);
    expect(text).toContain(seriesFrom(14).join('\r\n'));
    // Once all changed occurrences are done, the plain series is left, beginning on the 14th.
    expect(text).not.toContain('RECURRENCE-ID');
  });
});

it('takes the series, and not a changed occurrence that stands first', () => {
  const series = itemWith('RRULE:FREQ=DAILY');
  const occurrence =
    'BEGIN:VTODO\r\nUID:u\r\nRECURRENCE-ID:20251104T090000\r\nSUMMARY:other\r\nEND:VTODO\r\n';
  // Puts the occurrence first, so that taking simply the first VTODO would read and amend the
  // wrong title.
  const text = series.replace('BEGIN:VTODO', `${occurrence}BEGIN:VTODO`);
  expect(format.read(text)?.summary).toBe('s');
  expect(format.amend(text, todoRecord({ id: 1, content: 'new' }), ['content'])).toContain('SUMMARY:other');
});

describeInTimeZones('DUE', () => {
  // Months count from 0, so 10 is November. The text is in UTC and can name another day than the
  // local one.
  const local = (day: number, hour: number) => new Date(2025, 10, day, hour).toISOString();

  // A named zone counts even with a prefix, while an unknown one falls back to local time. The
  // noted clock holds just as long as its time matches DUE: at 14:00 it makes the time one in
  // Tokyo, but once another program has written 15:00 it says nothing. An impossible time still
  // leaves its day, an impossible day leaves nothing, and a start alone is a due date just for a
  // series.
  it.each([
    ['DUE;VALUE=DATE:20251112', '2025-11-12'],
    ['DUE:20251112T140000Z', new Date('2025-11-12T14:00:00.000Z')],
    ['DUE:20251112T140000', new Date(2025, 10, 12, 14)],
    ['DUE;TZID=Asia/Tokyo:20251112T003000', new Date('2025-11-11T15:30:00.000Z')],
    ['DUE;TZID=America/Los_Angeles:20251102T030000', new Date('2025-11-02T11:00:00.000Z')],
    ['DUE;TZID=/other.example/Europe/Paris:20250712T140000', new Date('2025-07-12T12:00:00.000Z')],
    ['DUE;TZID=Nowhere:20251112T140000', new Date(2025, 10, 12, 14)],
    ['DUE:20251112T140000\r\nX-ZEZAR-DUE-CLOCK:14:00:00 Asia/Tokyo', new Date('2025-11-12T05:00:00.000Z')],
    ['DUE:20251112T150000\r\nX-ZEZAR-DUE-CLOCK:14:00:00 Asia/Tokyo', new Date(2025, 10, 12, 15)],
    ['DUE;VALUE=DATE:00000000', undefined],
    ['DUE:00000000', undefined],
    ['DUE:soon', undefined],
    ['DUE:20251112', '2025-11-12'],
    ['DUE:20251399T140000', undefined],
    ['DUE:20251230T996199', '2025-12-30'],
    [
      'DUE;VALUE=DATE:20251110\r\nRRULE:FREQ=DAILY\r\nX-KDE-LIBKCAL-DTRECURRENCE;VALUE=DATE-TIME:20251112T000000',
      '2025-11-12',
    ],
    ['DTSTART;VALUE=DATE:20251112', undefined],
    ['DTSTART;VALUE=DATE:20251112\r\nRRULE:FREQ=DAILY', '2025-11-12'],
  ])('%s is %s', (line, due) => {
    expect(format.read(itemWith(line))?.due).toEqual(due);
  });

  it.each([
    ['2025-11-12T07:00:00', 'DUE;VALUE=DATE:20251112', '2025-11-12T07:00:00'],
    ['2025-11-12 14:00:00', 'DUE:20251112T070000', '2025-11-12 14:00:00'],
    [local(15, 14), 'DUE:20251120T070000', local(20, 14)],
    [local(15, 14), 'DUE:20251120T210000', local(20, 14)],
    [local(15, 14), 'DUE;VALUE=DATE:20251120', local(20, 14)],
    ['2025-11-15', 'DUE:20251120T210000', '2025-11-20'],
    [null, 'DUE:20251118T150000', local(18, 15)],
    [null, 'DUE;VALUE=DATE:20251118', '2025-11-18'],
    ['2025-11-12', 'PRIORITY:1', null],
    // As earlier versions wrote and read whole days.
    ['2025-11-15', `DUE:${formatLocalTime(new Date('2025-11-15')).replace(/[-:]/g, '')}`, '2025-11-15'],
  ])('of a todo due %s with %s gives %s', (own, line, expected) => {
    expect(followDue(own, format.read(itemWith(line))?.due)).toBe(expected);
  });

  // The first and last hours of a day are those whose date in UTC can differ from the local one.
  it.each(['2025-11-15', local(15, 0), local(15, 23)])(
    'of %s names the same day when it is read',
    (dueDate) => {
      for (const start of ['DTSTART:20251101T100000', 'DTSTART;VALUE=DATE:20251101', 'PRIORITY:9']) {
        const text = format.amend(itemWith(start), todoRecord({ id: 1, due_date: dueDate }), ['due_date']);
        expect(followDue(dueDate, format.read(text)?.due)).toBe(dueDate);
        expect(dueDay(followDue(null, format.read(text)?.due))).toBe('2025-11-15');
      }
    },
  );
});

it('reads anew a whole day that an earlier version took for the evening before', () => {
  // Midnight UTC on the 15th is 19:00 on the 14th in New York, so by local time the two dates
  // below are a day apart.
  vi.stubEnv('TZ', 'America/New_York');
  expect(followDue('2025-11-15T00:00:00.000Z', '2025-11-15')).toBe('2025-11-15');
  vi.unstubAllEnvs();
});
