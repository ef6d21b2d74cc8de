import { createHash } from 'node:crypto';
import { isRecord } from '../../../common/isRecord';
import type { TodoRecord } from '../../../common/types/todos/todo';
import type { SettingDAO } from '../../dao/SettingDAO';
import { jsonOrNothing } from '../../utils/jsonOrNothing';
import { readText } from '../calendars/storedSettings';
import { ITEM_FIELDS, type ItemField } from './ItemFormat';

const SETTING_KEY = 'caldav_item_addresses';

interface ItemRecord {
  readonly calendarUrl: string;
  readonly url: string;
  /** A fingerprint for each field of the todo, from when it last agreed with the item. */
  readonly agreed: Readonly<Record<string, unknown>>;
}

/** What is known of the calendar's items, by their UIDs: where each lies, and what has changed here since it agreed. */
export class ItemRecords {
  private readonly items = new Map<string, ItemRecord>();

  constructor(private readonly settings: SettingDAO) {
    this.load();
  }

  /** Goes back to what is stored. */
  load(): void {
    this.items.clear();
    const stored = jsonOrNothing(readText(this.settings, SETTING_KEY) ?? '');
    for (const [uid, item] of Object.entries(isRecord(stored) ? stored : {})) {
      if (isItemRecord(item)) this.items.set(uid, item);
    }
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

  save(): void {
    try {
      this.settings.set(SETTING_KEY, JSON.stringify(Object.fromEntries(this.items)));
    } catch (error) {
      console.error('[CalDAV] 保存条目地址失败:', error);
    }
  }
}

function fingerprint(value: TodoRecord[ItemField]): string {
  return createHash('sha256').update(JSON.stringify(value)).digest('base64').slice(0, 12);
}

function isItemRecord(value: unknown): value is ItemRecord {
  if (!isRecord(value)) return false;
  return typeof value.calendarUrl === 'string' && typeof value.url === 'string' && isRecord(value.agreed);
}
