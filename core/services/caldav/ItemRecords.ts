import { isRecord } from '../../../common/isRecord';
import type { TodoRecord } from '../../../common/types/todos/todo';
import type { SettingDAO } from '../../dao/SettingDAO';
import { fingerprint } from '../calendars/fingerprint';
import { StoredMap } from '../calendars/StoredMap';
import { followDue } from './dueDates';
import { ITEM_FIELDS, type ItemField, type TodoItem } from './ItemFormat';
import { readUid } from './itemNames';

interface ItemInCalendar {
  readonly calendarUrl: string;
  /** Empty when the calendar has lost it. */
  readonly url: string;
  /** Somebody has deleted it in the calendar, where it is not to appear again by itself. */
  readonly isDeleted?: boolean;
  /** A fingerprint for each field of the todo, from when it last agreed with the item. */
  readonly agreed: Readonly<Record<string, unknown>>;
}

/** The chosen calendar's item. Those of calendars that were chosen earlier count again when the user returns there. */
interface ItemRecord extends ItemInCalendar {
  readonly earlier?: readonly ItemInCalendar[];
}

/** These stand among the todo's fields: which day an item's time falls on, for one, depends on where the computer is. */
const ITEM_VALUES = {
  content: ['item_content', ({ summary }) => summary],
  description: ['item_description', ({ description }) => description],
  due_date: ['item_due', ({ dueText, dueZone }) => dueText + dueZone],
  is_completed: ['item_done', ({ isCompleted }) => isCompleted],
  is_important: ['item_important', ({ isImportant }) => isImportant],
  is_urgent: ['item_urgent', ({ isUrgent }) => isUrgent],
} as const satisfies Record<ItemField, readonly [name: string, read: (item: TodoItem) => unknown]>;
const ITEM_DONE_ON = 'item_done_on';
const NO_RECORD: ItemRecord = { calendarUrl: '', url: '', agreed: {} };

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

  /** An address in another calendar, perhaps on another server, is none. */
  addressOf(uid: string, calendarUrl: string): string | undefined {
    this.returnTo(uid, calendarUrl);
    const item = this.items.get(uid);
    return (item?.calendarUrl === calendarUrl && item.url) || undefined;
  }

  hasItemsIn(calendarUrl: string, isWanted: (url: string) => boolean = () => true): boolean {
    return this.itemsIn(calendarUrl).some(([, { url }]) => isWanted(url));
  }

  firstItemIn(calendarUrl: string): string | undefined {
    return this.itemsIn(calendarUrl)[0]?.[1].url;
  }

  noteDeleted(calendarUrl: string, isDeleted: (url: string) => boolean): void {
    for (const [uid, item] of this.itemsIn(calendarUrl)) {
      if (isDeleted(item.url)) this.items.set(uid, { ...item, isDeleted: true });
    }
  }

  /** They are written as new ones, except what was deleted before. */
  forgetItemsIn(calendarUrl: string): void {
    for (const [uid, item] of this.itemsIn(calendarUrl))
      this.items.set(uid, { ...item, url: '', agreed: {} });
  }

  /** The UIDs by the stamps of their todos. One that is back beside a restored backup can have another row. */
  listUids(): ReadonlyMap<string | undefined, string> {
    return new Map(this.items.entries().map(([uid]) => [readUid(uid)?.stamp, uid]));
  }

  changedFields(uid: string, todo: TodoRecord): ItemField[] {
    return ITEM_FIELDS.filter((field) => this.items.get(uid)?.agreed[field] !== fingerprint(todo[field]));
  }

  setAddress(uid: string, calendarUrl: string, url: string): void {
    this.returnTo(uid, calendarUrl);
    const record = this.items.get(uid);
    if (!record) return void this.items.set(uid, { calendarUrl, url, agreed: {} });
    if (record.calendarUrl === calendarUrl) {
      const { isDeleted: _, ...present } = record;
      return void this.items.set(uid, { ...present, url });
    }
    const { earlier = [], ...last } = record;
    // The only calendar so far has moved. Of several it can't be told which, and the todo is written once more.
    const agreed = earlier.length === 0 ? last.agreed : {};
    this.items.set(uid, { calendarUrl, url, agreed, earlier: [last, ...earlier] });
  }

  /** All of them for an item without a record. None of those that were written here last. */
  changedThere(item: TodoItem): ItemField[] {
    const agreed = this.items.get(item.uid)?.agreed ?? {};
    // Some programs write the same time in another form with each change.
    const isStillDue = agreed.due_date === fingerprint(followDue(null, item.due));
    return ITEM_FIELDS.filter((field) => {
      if (field === 'due_date' && isStillDue) return false;
      const [name, read] = ITEM_VALUES[field];
      return name in agreed ? agreed[name] !== fingerprint(read(item)) : !(field in agreed);
    });
  }

  /** Whether the item has the DUE with which it was last read. Nothing when it has been written since. */
  hasSameDue(item: TodoItem): boolean | undefined {
    const [name, read] = ITEM_VALUES.due_date;
    const agreed = this.items.get(item.uid)?.agreed[name];
    return agreed === undefined ? undefined : agreed === fingerprint(read(item));
  }

  /** Whether a day of a repeating todo was done elsewhere since the item was last read. */
  wasTickedSince({ uid, doneOn }: TodoItem): boolean {
    const known = this.items.get(uid)?.agreed[ITEM_DONE_ON];
    return typeof known === 'string' && doneOn > known;
  }

  /** For an item whose address is known, after some of its fields were written. What others have made of the rest is yet to be read. */
  setWritten(uid: string, todo: TodoRecord, written: readonly ItemField[]): void {
    const item = this.items.get(uid);
    if (!item) return;
    const names = written.map((field): string => ITEM_VALUES[field][0]);
    const agreed = Object.fromEntries(Object.entries(item.agreed).filter(([name]) => !names.includes(name)));
    this.items.set(uid, { ...item, agreed });
    this.setAgreed(uid, todo, ITEM_FIELDS);
  }

  /** For an item whose address is known, after the todo has followed it. */
  setRead(item: TodoItem, todo: TodoRecord, fields: readonly ItemField[] = ITEM_FIELDS): void {
    const values = Object.values(ITEM_VALUES).map(([name, read]) => [name, fingerprint(read(item))]);
    this.setAgreed(item.uid, todo, fields, { ...Object.fromEntries(values), [ITEM_DONE_ON]: item.doneOn });
  }

  private itemsIn(calendarUrl: string) {
    return this.items
      .entries()
      .filter(([, item]) => item.calendarUrl === calendarUrl && item.url && !item.isDeleted);
  }

  private setAgreed(uid: string, todo: TodoRecord, fields: readonly ItemField[], ofItem = {}): void {
    const item = this.items.get(uid);
    if (!item) return;
    const agreed = Object.fromEntries(fields.map((field) => [field, fingerprint(todo[field])]));
    this.items.set(uid, { ...item, agreed: { ...item.agreed, ...agreed, ...ofItem } });
  }

  private returnTo(uid: string, calendarUrl: string): void {
    const { earlier = [], ...last } = this.items.get(uid) ?? NO_RECORD;
    const again = earlier.find((item) => item.calendarUrl === calendarUrl);
    if (!again) return;
    this.items.set(uid, { ...again, earlier: [last, ...earlier.filter((item) => item !== again)] });
  }
}

function isItemRecord(value: unknown): value is ItemRecord {
  if (!isRecord(value) || !isItem(value)) return false;
  return value.earlier === undefined || (Array.isArray(value.earlier) && value.earlier.every(isItem));
}

function isItem(value: unknown): value is ItemInCalendar {
  if (!isRecord(value)) return false;
  return typeof value.calendarUrl === 'string' && typeof value.url === 'string' && isRecord(value.agreed);
}
