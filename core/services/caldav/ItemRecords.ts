import { isRecord } from '../../../common/isRecord';
import type { TodoRecord } from '../../../common/types/todos/todo';
import type { SettingDAO } from '../../dao/SettingDAO';
import { fingerprint } from '../calendars/fingerprint';
import { StoredMap } from '../calendars/StoredMap';
import { ITEM_FIELDS, type ItemField } from './ItemFormat';

interface ItemRecord {
  readonly calendarUrl: string;
  readonly url: string;
  /** A fingerprint for each field of the todo, from when it last agreed with the item. */
  readonly agreed: Readonly<Record<string, unknown>>;
}

/** What is known of the calendar's items, by their UIDs: where each lies, and what has changed here since it agreed. */
export class ItemRecords {
  private readonly items: StoredMap<ItemRecord>;

  constructor(settings: SettingDAO) {
    this.items = new StoredMap(settings, 'caldav_item_addresses', isItemRecord);
  }

  /** Goes back to what is stored. */
  load(): void {
    this.items.load();
  }

  save(): void {
    this.items.save();
  }

  /** An address in a calendar that was chosen earlier, perhaps on another server, is none. */
  addressOf(uid: string, calendarUrl: string): string | undefined {
    const item = this.items.get(uid);
    return item?.calendarUrl === calendarUrl ? item.url : undefined;
  }

  changedFields(uid: string, todo: TodoRecord): ItemField[] {
    return ITEM_FIELDS.filter((field) => this.items.get(uid)?.agreed[field] !== fingerprint(todo[field]));
  }

  setAddress(uid: string, calendarUrl: string, url: string): void {
    this.items.set(uid, { calendarUrl, url, agreed: this.items.get(uid)?.agreed ?? {} });
  }

  /** For an item whose address is known. */
  setAgreed(uid: string, todo: TodoRecord, fields: readonly ItemField[] = ITEM_FIELDS): void {
    const item = this.items.get(uid);
    if (!item) return;
    const agreed = Object.fromEntries(fields.map((field) => [field, fingerprint(todo[field])]));
    this.items.set(uid, { ...item, agreed: { ...item.agreed, ...agreed } });
  }
}

function isItemRecord(value: unknown): value is ItemRecord {
  if (!isRecord(value)) return false;
  return typeof value.calendarUrl === 'string' && typeof value.url === 'string' && isRecord(value.agreed);
}
