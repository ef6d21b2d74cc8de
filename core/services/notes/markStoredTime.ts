const STORED_TIME = /^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/;

/** Stored times are in UTC and don't say so. Read as they are, they would be taken for local ones. */
export function markStoredTime<Time>(time: Time): Time | string {
  return typeof time === 'string' && STORED_TIME.test(time) ? `${time.replace(' ', 'T')}Z` : time;
}
