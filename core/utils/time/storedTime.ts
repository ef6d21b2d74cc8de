import type { StoredTime } from '../../../common/types/stored';

const STORED_TIME = /^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/;

/** The form in which most tables keep a moment: UTC, to the second. */
export function formatStoredTime(moment: Date): StoredTime {
  return moment.toISOString().slice(0, 19).replace('T', ' ');
}

export function storedNow(): StoredTime {
  return formatStoredTime(new Date());
}

/** Stored times are in UTC and don't say so. Read as they are, they would be taken for local ones. */
export function markStoredTime<Time>(time: Time): Time | string {
  return typeof time === 'string' && STORED_TIME.test(time) ? `${time.replace(' ', 'T')}Z` : time;
}
