/*
 * Turns stored times into ages, as a number of days for scoring and as Chinese labels for reading.
 * ageLabels joins both labels for one record, using the time that recordTime picks. A time that
 * can't be read gives no number, the label 时间未知 and no warning about staleness.
 */
import { differenceInCalendarDays } from 'date-fns';
import { millisecondsInDay } from 'date-fns/constants';
import { parseStoredTime } from '../../utils/time/storedTimes';

type StoredTime = string | number | null | undefined;

/** Records come in both spellings. */
interface TimedRecord {
  readonly updated_at?: StoredTime;
  readonly updatedAt?: StoredTime;
  readonly created_at?: StoredTime;
  readonly createdAt?: StoredTime;
}

/**
 * The first truthy spelling wins, so an empty string or 0 falls through to the next, and an update
 * time goes before a creation time.
 */
export function recordTime(record: TimedRecord): StoredTime {
  return record.updated_at || record.updatedAt || record.created_at || record.createdAt;
}

/** With fractions; null when the time can't be read. */
export function daysSince(time: StoredTime): number | null {
  const moment = parseStoredTime(time);
  return moment && (Date.now() - moment.getTime()) / millisecondsInDay;
}

export function relativeTimeLabel(time: StoredTime): string {
  const moment = parseStoredTime(time);
  if (!moment) return '时间未知';
  // Last evening is yesterday.
  const days = differenceInCalendarDays(Date.now(), moment);
  if (days < 0) return '未来时间';
  if (days < 2) return days === 0 ? '今天' : '昨天';
  if (days < 7) return `${days} 天前`;
  if (days < 30) return `${Math.floor(days / 7)} 周前`;
  // Months count as 30 days and years as 365: 190 days give 6 个月前, 364 still give 12 个月前.
  return days < 365 ? `${Math.floor(days / 30)} 个月前` : `${Math.floor(days / 365)} 年前`;
}

function stalenessLabelFor(time: StoredTime): string {
  const age = daysSince(time) ?? 0;
  if (age < 180) return '';
  return age < 365 ? '较旧，可能过时' : '很旧，需谨慎使用';
}

export function ageLabels(record: TimedRecord) {
  const time = recordTime(record);
  return { timeLabel: relativeTimeLabel(time), stalenessLabel: stalenessLabelFor(time) };
}
