/*
 * Checks parsed data from the server and narrows its type, or throws an error that stops the
 * caller before it uses the data. The validate functions are the entrances; those for settings and
 * the widget index leave the work to assertion functions and return the value untouched. Index
 * entries share isIndexEntry, and settings come in a plain and a timestamped form, which
 * isTimestamped tells apart and settingsValues evens out.
 */
import { isRecord } from '../../../common/isRecord';
import type { StoredFlag } from '../../../common/types/stored';
import type { ListedTodo, SettingsData, SettingsPayload, TimestampedSettings } from './records';

// What comes from the server is checked whole before any of it is applied. Each check answers its very input, as
// fingerprints are taken of it.

export { isRecord };

type Fields = Readonly<Record<string, unknown>>;

/** What every entry of an index has. Its other fields are not looked at. */
export type CheckedEntry = Fields & { readonly h: string; readonly t: number; readonly d: StoredFlag };

type CheckedWidgetManifest = Fields & {
  readonly version: 2;
  readonly widgets: Readonly<Record<string, CheckedEntry>>;
  readonly instances: Readonly<Record<string, CheckedEntry>>;
};

export type CheckedWidgetRecord = Fields & {
  readonly id: string;
  readonly collection: string;
  readonly fields: Fields;
  readonly updated_at: number;
};

export function validateTodos(value: unknown): readonly ListedTodo[] {
  if (!Array.isArray(value)) throw new Error('远端待办必须是数组');
  const seen = new Set<string>();
  for (const todo of value) {
    // The id is trimmed for this test only: " " is refused, but " a" and "a" count as two ids.
    if (!isRecord(todo) || typeof todo.id !== 'string' || todo.id.trim() === '' || seen.has(todo.id)) {
      throw new Error('远端待办缺少有效 ID 或包含重复 ID');
    }
    seen.add(todo.id);
    for (const key of ['content', 'description', 'tags', 'completions']) {
      // A field that is missing or null passes as empty text, while a number such as 5 is refused.
      if (typeof (todo[key] ?? '') !== 'string') throw new Error(`远端待办字段格式异常：${key}`);
    }
    for (const key of ['updated_at', 'created_at']) {
      // Missing or null times count as 0 and pass.
      if (!isTime(todo[key] ?? 0)) throw new Error(`远端待办时间格式异常：${key}`);
    }
  }
  return value;
}

export function validateSettings(value: unknown): SettingsPayload {
  assertSettings(value);
  return value;
}

/** For settings that were validated or made here. */
export function isTimestamped(settings: SettingsPayload): settings is TimestampedSettings {
  // The mark alone is enough here, because assertSettings has already made sure of values and
  // timestamps.
  return settings.__schema === 'kv-ts';
}

export function settingsValues(settings: SettingsPayload): SettingsData {
  return isTimestamped(settings) ? settings.values : settings;
}

export function validateWidgetManifest(value: unknown): CheckedWidgetManifest {
  assertWidgetManifest(value);
  return value;
}

export function validateWidgetData(value: unknown): readonly CheckedWidgetRecord[] {
  if (!isRecord(value) || value.version !== 2 || !Array.isArray(value.records)) {
    throw new Error('云端组件数据格式异常');
  }
  const { records } = value;
  // The shape is checked first, so that the ids can be read from real records. A repeated id makes
  // the set smaller: two records with id "1" give a size of 1, which is below 2.
  if (!records.every(isWidgetRecord) || new Set(records.map(({ id }) => id)).size < records.length) {
    throw new Error('云端组件数据条目异常');
  }
  return records;
}

export function isIndexEntry(entry: unknown): entry is CheckedEntry {
  return (
    isRecord(entry) &&
    typeof entry.h === 'string' &&
    Number.isFinite(entry.t) &&
    (entry.d === 0 || entry.d === 1)
  );
}

function assertSettings(value: unknown): asserts value is SettingsPayload {
  if (!isRecord(value)) throw new Error('远端设置必须是对象');
  const { __schema: schema, values, timestamps } = value;
  // Without a mark it is the plain form, whose values are accepted as they are.
  if (schema === undefined || schema === null) return;
  if (schema !== 'kv-ts' || !isRecord(values) || !isRecord(timestamps)) {
    throw new Error('远端设置版本或字段格式异常');
  }
  // A value needs a finite time of its own, but a time without a value does no harm: for values {
  // a: 1 } and timestamps { a: '1' } the key "a" is reported.
  const untimed = Object.keys(values).find((key) => !Number.isFinite(timestamps[key]));
  if (untimed !== undefined) throw new Error(`远端设置缺少有效时间戳：${untimed}`);
}

function assertWidgetManifest(value: unknown): asserts value is CheckedWidgetManifest {
  if (!isRecord(value) || value.version !== 2 || !isRecord(value.widgets) || !isRecord(value.instances)) {
    throw new Error('云端组件索引格式异常，已停止同步');
  }
  // The two lists are joined as pairs, so a widget and an instance may have the same id and both
  // are checked. An id that is empty or contains a slash or backslash is refused.
  for (const [id, entry] of [...Object.entries(value.widgets), ...Object.entries(value.instances)]) {
    if (!/^[^/\\]+$/.test(id) || !isIndexEntry(entry)) throw new Error(`云端组件索引条目异常：${id}`);
  }
}

function isWidgetRecord(record: unknown): record is CheckedWidgetRecord {
  return (
    isRecord(record) &&
    [record.id, record.collection].every((name) => typeof name === 'string' && name !== '') &&
    isRecord(record.fields) &&
    Number.isFinite(record.updated_at)
  );
}

function isTime(value: unknown): boolean {
  // Text has to be a readable date: "soon" gives NaN and fails. Numbers are taken as they are.
  return Number.isFinite(typeof value === 'string' ? Date.parse(value) : value);
}
