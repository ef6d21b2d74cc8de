/*
 * Writes the present UTC time as SQLite's CURRENT_TIMESTAMP does, without milliseconds.
 */
import type { StoredTime } from '../../common/types/stored';

export function storedNow(): StoredTime {
  return new Date().toISOString().slice(0, 19).replace('T', ' ');
}
