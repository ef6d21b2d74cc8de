import { expect, it } from 'vitest';
import { isValidManifest } from './engine/manifest/manifest';
import {
  validateSettings,
  validateTodos,
  validateWidgetData,
  validateWidgetManifest,
} from './payloadValidation';

/**
 * Valid as they stand; the cases spoil a single field or use one twice.
 */
const entry = { h: 'x', t: 1, d: 0 };
const record = { id: '1', collection: 'c', fields: {}, updated_at: 1 };

it.each<[(value: unknown) => unknown, unknown, string | null]>([
  [validateTodos, [{ id: '1', created_at: '2024-05-01 08:00:00', updated_at: 5, tags: null }], null],
  [validateTodos, [{ id: ' ' }], '远端待办缺少有效 ID 或包含重复 ID'],
  [validateTodos, [{ id: '1' }, { id: '1' }], '远端待办缺少有效 ID 或包含重复 ID'],
  [validateTodos, [{ id: '1', tags: 5 }], '远端待办字段格式异常：tags'],
  [validateTodos, [{ id: '1', updated_at: 'soon' }], '远端待办时间格式异常：updated_at'],
  [validateSettings, { __schema: 'kv-ts', values: {}, timestamps: {} }, null],
  [validateSettings, [], '远端设置必须是对象'],
  [validateSettings, { __schema: 'other' }, '远端设置版本或字段格式异常'],
  [
    validateSettings,
    { __schema: 'kv-ts', values: { a: 1 }, timestamps: { a: '1' } },
    '远端设置缺少有效时间戳：a',
  ],
  [validateWidgetManifest, { version: '2', widgets: {}, instances: {} }, '云端组件索引格式异常，已停止同步'],
  [
    validateWidgetManifest,
    { version: 2, widgets: { 'a/b': entry }, instances: {} },
    '云端组件索引条目异常：a/b',
  ],
  [
    validateWidgetManifest,
    { version: 2, widgets: {}, instances: { i: { ...entry, d: true } } },
    '条目异常：i',
  ],
  [validateWidgetData, { version: 2 }, '云端组件数据格式异常'],
  [validateWidgetData, { version: 2, records: [record, record] }, '云端组件数据条目异常'],
])('%o of %j gives %s', (validate, value, message) => {
  // A string given to toThrow may be a part of the message, so "条目异常：i" is enough. toBe demands
  // the same object back, not an equal one.
  if (message) expect(() => validate(value)).toThrow(message);
  else expect(validate(value)).toBe(value);
});

it.each([
  [{ last_synced_at: 0, unknown: 1, files: { a: entry } }, true],
  [{ files: [] }, false],
  [{ files: { a: { ...entry, d: 2 } } }, false],
  [{ files: { a: { ...entry, t: '1' } } }, false],
  [{ last_synced_at: Date.UTC(1999, 11, 31) }, false],
  [{ last_synced_at: Date.UTC(2200, 0, 1) }, false],
])('trusts an index with %j: %s', (fields, isValid) => {
  // The fields of a case replace the valid defaults. A time of 0 passes, although the one in 1999
  // is refused.
  expect(isValidManifest({ version: 3, files: {}, ...fields })).toBe(isValid);
});
