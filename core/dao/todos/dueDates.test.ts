/*
 * Compares what SQLite makes of a due date with what `Date` makes of the same text. Both depend on
 * the local time zone, so the two groups run through `describeInTimeZones`, and expected values
 * are computed locally wherever a text names no zone. The second group checks the bounds of a
 * local day.
 */
import Sqlite from 'better-sqlite3';
import { expect, it } from 'vitest';
import { describeInTimeZones } from '../../../common/testTimeZones';
import { DUE_INSTANT_SQL, localDayRangeUTC } from './dueDates';

describeInTimeZones('The moment of a due date', () => {
  // No table is needed: the inner SELECT hands the bound text to the expression as `due_date`.
  const db = new Sqlite(':memory:');
  const readInstant = db.prepare(`SELECT ${DUE_INSTANT_SQL} FROM (SELECT ? AS due_date)`).pluck();

  // Summer time begins and ends in New York and in Berlin.
  it.each(['2026-03-08', '2026-03-29', '2026-10-25', '2026-11-01'])(
    'is the one of the clock on %s',
    (day) => {
      const quarters = Array.from({ length: 96 }, (_, index) => index * 15);
      const texts = quarters.map((minutes) => {
        // The minutes count from midnight UTC, so 150 gives "02:30:00" in every zone. In Berlin
        // that time is missing on 2026-03-29.
        const time = new Date(minutes * 60_000).toISOString().slice(11, 19);
        return `${day}T${time}`;
      });
      expect(texts.map((text) => readInstant.get(text))).toEqual(
        texts.map((text) => new Date(text).toISOString()),
      );
    },
  );

  it.each([
    ['2026-05-09T08:30:00.000Z', '2026-05-09T08:30:00.000Z'],
    ['2026-05-09T08:30:00Z', '2026-05-09T08:30:00.000Z'],
    ['2026-05-09T08:30:00+08:00', '2026-05-09T00:30:00.000Z'],
    ['2026-05-09T08:30:00-04:00', '2026-05-09T12:30:00.000Z'],
    ['2026-05-09 08:30', new Date(2026, 4, 9, 8, 30).toISOString()],
    ['some day soon', null],
  ])('is read from %s', (text, instant) => {
    expect(readInstant.get(text)).toBe(instant);
  });
});

describeInTimeZones('localDayRangeUTC', () => {
  it.each([
    ['2026-05-09', new Date(2026, 4, 9), new Date(2026, 4, 10)],
    ['2026-03-29', new Date(2026, 2, 29), new Date(2026, 2, 30)],
    ['2026-11-01', new Date(2026, 10, 1), new Date(2026, 10, 2)],
  ])('spans all of %s', (day, start, nextStart) => {
    // Counted back from the next midnight, since 2026-03-29 has only 23 hours in Berlin.
    const lastMoment = new Date(nextStart.getTime() - 1);
    expect(localDayRangeUTC(day)).toEqual([start.toISOString(), lastMoment.toISOString()]);
  });

  it.each(['', '2026-13-01', '2026-02-30', '2026-5-9', '2026-05-09T10:00', 'today'])(
    'refuses "%s"',
    (day) => {
      expect(() => localDayRangeUTC(day)).toThrow();
    },
  );
});
