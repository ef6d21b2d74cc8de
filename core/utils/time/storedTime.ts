import type { StoredTime } from '../../../common/types/stored';

/** The form in which most tables keep a moment: UTC, to the second. */
export function formatStoredTime(moment: Date): StoredTime {
  return moment.toISOString().slice(0, 19).replace('T', ' ');
}

export function storedNow(): StoredTime {
  return formatStoredTime(new Date());
}
