import { localDay } from '../../../common/dueDay';
import type { DueDate } from '../../../common/types/todos/todo';

/** The DUE of an item. */
export interface Due {
  /** A whole day begins at 00:00 UTC. */
  readonly instant: Date;
  readonly isWholeDay: boolean;
}

/** The calendar decides the day, and the todo keeps its time of day. */
export function followDue(dueDate: DueDate | null, due: Due | undefined): DueDate | null {
  if (!due) return null;
  const [ownDay, time] = dueDate?.split('T') ?? [];
  const day = dayOnClockOf(time, due);
  return day === ownDay ? dueDate : `${day}T${time ?? '00:00:00.000Z'}`;
}

/** On any other clock than the todo's own, an unchanged DUE may fall on another day and move it at every run. */
function dayOnClockOf(time: string | undefined, { instant, isWholeDay }: Due): string {
  if (isWholeDay || time === undefined || /z$/i.test(time)) return utcDay(instant);
  const [, sign, hours, minutes = 0] = /([+-])(\d\d):?(\d\d)?$/.exec(time) ?? [];
  if (!sign) return localDay(instant);
  const offsetMs = Number(`${sign}1`) * (Number(hours) * 60 + Number(minutes)) * 60_000;
  return utcDay(new Date(instant.getTime() + offsetMs));
}

function utcDay(instant: Date): string {
  return instant.toISOString().slice(0, 10);
}

/** The moment at which the clocks of a named zone show "YYYY-MM-DDTHH:MM:SS". Nothing for an unknown zone. */
export function readInZone(wallClock: string, zoneId: string): Date | undefined {
  // Some programs put a path of their own before the name.
  const clock = findClock(zoneId) ?? findClock(zoneId.split('/').slice(-2).join('/'));
  if (!clock) return undefined;
  const shown = Date.parse(`${wallClock}Z`);
  const offsetAt = (moment: number) => Date.parse(`${clock.format(moment).replace(' ', 'T')}Z`) - moment;
  // Twice, because the first guess may lie on the other side of a change of the clocks.
  return new Date(shown - offsetAt(shown - offsetAt(shown)));
}

function findClock(timeZone: string): Intl.DateTimeFormat | undefined {
  try {
    // The Swedish form is that of ISO 8601.
    return new Intl.DateTimeFormat('sv-SE', { timeZone, dateStyle: 'short', timeStyle: 'medium' });
  } catch {
    return undefined;
  }
}
