/*
 * Keeps the reminders of an instance as one list in its widget's storage, under the prefix and the
 * instance's id. All reading goes through `readStoredItems`, so callers get usable entries only.
 */
import type { WidgetStorage } from '../WidgetStorage';
import { readStoredItems, type ScheduleItem } from './scheduleItem';

const KEY_PREFIX = 'schedules:';

export interface StoredSchedule {
  readonly widgetId: string;
  readonly instanceId: string;
  readonly items: readonly ScheduleItem[];
}

/** Reminders stay on this computer, so that two computers don't remind the user twice. */
export class ScheduleStore {
  constructor(private readonly storage: WidgetStorage) {}

  loadAll(): StoredSchedule[] {
    // `name` serves as the instance's id, so it has to come without the prefix.
    return this.storage
      .findByPrefix(KEY_PREFIX)
      .map(({ widgetId, name, value }) => ({ widgetId, instanceId: name, items: readStoredItems(value) }));
  }

  read(widgetId: string, instanceId: string): ScheduleItem[] {
    return readStoredItems(this.storage.get(widgetId, KEY_PREFIX + instanceId));
  }

  write(widgetId: string, instanceId: string, items: readonly ScheduleItem[]): void {
    // Null reads back as an empty list.
    this.storage.set(widgetId, KEY_PREFIX + instanceId, items.length > 0 ? items : null);
  }
}
