/*
 * Supplies the default sync interval and direction, reads a stored setting as text, and splits a
 * sync direction into two questions, up and down, to both of which 'bidirectional' answers yes.
 */
import type { CalendarSyncDirection } from '../../../common/types/todos/calendar';
import type { SettingDAO } from '../../dao/SettingDAO';

export const DEFAULTS = { syncInterval: '30', syncDirection: 'bidirectional' } as const;

/** Nothing when there is no such row. */
export function readText(settings: SettingDAO, key: string): string | undefined {
  const row = settings.get(key);
  return row ? String(row.value) : undefined;
}

export function uploads(direction: CalendarSyncDirection): boolean {
  return direction === 'bidirectional' || direction === 'upload';
}

export function downloads(direction: CalendarSyncDirection): boolean {
  return direction === 'bidirectional' || direction === 'download';
}
