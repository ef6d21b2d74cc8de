/*
 * Drives SettingDAO against a test database and checks both what callers get back and what text
 * the table holds. Values go in through the DAO, or through store when a row must hold something
 * the DAO would not write. The tables of cases fix how each type is written, read and validated;
 * the later tests cover whole-row replacement, transactions, searching, deletion, reset and the
 * way from export to import.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import type { SettingsImport, SettingType, SettingValue } from '../../common/types/system/setting';
import { SettingDAO } from './SettingDAO';
import { useTestDatabase } from './testDatabase';

const manager = useTestDatabase();
const settings = new SettingDAO(manager);

// All tests here share one table, and several expect getAll to be empty or to hold exactly their
// own keys.
beforeEach(() => {
  manager.getDatabase().exec('DELETE FROM settings');
});

function storedText(key: string): unknown {
  return manager.getDatabase().prepare('SELECT value FROM settings WHERE key = ?').pluck().get(key);
}

/**
 * Writes past the DAO, so broken JSON, unknown types and an old creation time can get into the
 * table.
 */
function store(key: string, value: string, type: string): void {
  manager
    .getDatabase()
    .prepare(`INSERT INTO settings (key, value, type, created_at) VALUES (?, ?, ?, '2020-01-01 00:00:00')`)
    .run(key, value, type);
}

describe('a value', () => {
  // Each case gives the type, the value passed in, the text in the table and the value read back.
  // Boolean 0, for example, is stored as "false" and comes back as false, not as 0.
  it.each<[SettingType, SettingValue, string, SettingValue]>([
    ['boolean', true, 'true', true],
    ['boolean', 'false', 'false', false],
    ['boolean', 0, 'false', false],
    ['number', ' 12 ', '12', 12],
    ['number', 0.1, '0.1', 0.1],
    ['json', null, 'null', null],
    ['json', 'text', '"text"', 'text'],
    ['array', [1, '二'], '[1,"二"]', [1, '二']],
    ['object', { a: { b: 1 } }, '{"a":{"b":1}}', { a: { b: 1 } }],
    ['string', null, 'null', 'null'],
    ['string', 5, '5', '5'],
  ])('of type %s: %j is stored as %s', (type, value, text, readBack) => {
    // set answers with a fresh get, so this value has been through both stringifying and parsing.
    expect(settings.set('key', value, type)?.value).toEqual(readBack);
    expect(storedText('key')).toBe(text);
  });

  // Reading must not throw on a bad row. Broken text stays as it is for json, but turns into an
  // empty list or object for array and object, so callers still get the shape they expect.
  it.each<[string, string, SettingValue]>([
    ['boolean', '1', true],
    ['boolean', 'yes', false],
    ['number', 'abc', Number.NaN],
    ['json', '{broken', '{broken'],
    ['array', '{broken', []],
    ['object', '{broken', {}],
    ['colour', 'red', 'red'],
  ])('of type %s can be read whatever is stored: %s', (type, text, value) => {
    store('key', text, type);
    expect(settings.get('key')?.value).toEqual(value);
  });

  // A BigInt makes JSON.stringify throw, and undefined has no JSON text, so neither is valid for
  // the JSON types. For a string even undefined passes.
  it.each<[SettingType, unknown, boolean]>([
    ['boolean', 'true', true],
    ['boolean', 1, false],
    ['number', '', true],
    ['number', 'abc', false],
    ['number', undefined, false],
    ['json', '{"a":1}', true],
    ['json', '{broken', false],
    ['array', undefined, false],
    ['object', { big: 1n }, false],
    ['string', undefined, true],
  ])('is checked against the type %s: %s', (type, value, isValid) => {
    expect(settings.validateValue(value, type)).toBe(isValid);
  });
});

it('replaces the whole row with each write', () => {
  store('theme', 'dark', 'string');
  settings.set('theme', 'light', 'string', '主题');
  expect(settings.get('theme')).toMatchObject({ value: 'light', description: '主题' });
  // REPLACE removes the old row and inserts a new one that doesn't name created_at, so the column
  // falls back to its default.
  expect(settings.get('theme')?.created_at).not.toBe('2020-01-01 00:00:00');

  settings.set('theme', 'system');
  expect(settings.get('theme')).toMatchObject({ value: 'system', description: '' });
});

// The first setting is already written when the function in the second proves to have no JSON
// text; the error then rolls the first one back.
it('writes several settings or none', () => {
  expect(() =>
    settings.setMultiple({ first: { value: 1 }, second: { value: () => {}, type: 'json' } }),
  ).toThrow('无效的json类型值');
  expect(settings.getAll()).toEqual({});
});

it('finds settings by key, description and type, in the order of their keys', () => {
  settings.setMultiple({
    window_width: { value: 1, type: 'number' },
    theme: { value: 'dark', description: 'Colours of the WINDOW' },
    Z: { value: 2, type: 'number' },
  });
  // The match ignores the case of ASCII letters: "theme" is found through WINDOW in its
  // description, "window_width" through its key.
  expect(Object.keys(settings.search('window'))).toEqual(['theme', 'window_width']);
  // Keys sort by character code, which puts the capital Z before the small w.
  expect(Object.keys(settings.getByType('number'))).toEqual(['Z', 'window_width']);
  expect(Object.keys(settings.getMultiple(['theme', 'missing']))).toEqual(['theme']);
  expect(settings.getStats()).toEqual({
    total: 3,
    byType: [
      { type: 'number', count: 2 },
      { type: 'string', count: 1 },
    ],
  });
});

it('deletes one setting or several', () => {
  settings.setMultiple({ a: { value: 1 }, b: { value: 2 }, c: { value: 3 } });
  expect(settings.delete('a')).toBe(true);
  expect(settings.delete('a')).toBe(false);
  // "a" is already gone; absent keys in the list are passed over without an error.
  settings.deleteMultiple(['b', 'a']);
  expect(Object.keys(settings.getAll())).toEqual(['c']);
});

// The reset empties the table, inserts the defaults and then deletes the window settings,
// userAvatar and mcpEnabled again. A new default changes this list unless it is also among those
// deleted.
it('leaves exactly ten settings after a reset', () => {
  settings.set('ai_api_key', 'secret');
  settings.set('theme', 'dark');
  const left = settings.resetToDefaults();
  expect(Object.keys(left).sort()).toEqual([
    'auto_save',
    'auto_save_interval',
    'backgroundPattern',
    'customThemeColor',
    'language',
    'maskOpacity',
    'patternOpacity',
    'theme',
    'titleBarStyle',
    'whiteboardStyle',
  ]);
  expect(left).toMatchObject({ theme: { value: 'system' }, auto_save_interval: { value: 3000 } });
});

describe('an import', () => {
  it('brings back what was exported and keeps the rest', () => {
    settings.set('list', [1, 2], 'array', 'A list');
    store('odd', '{broken', 'json');
    // Passing through JSON text shows that the export survives being written to a file and read
    // again.
    const exported: unknown = JSON.parse(JSON.stringify(settings.export()));
    manager.getDatabase().exec('DELETE FROM settings');
    settings.set('newer', 'stays');

    settings.import(exported as SettingsImport);
    expect(settings.getAll()).toMatchObject({
      list: { value: [1, 2], type: 'array', description: 'A list' },
      odd: { value: '{broken', type: 'json' },
      newer: { value: 'stays' },
    });
  });

  // The last case has one good entry and one bad. The data is checked as a whole before the first
  // write, so the good one isn't stored either.
  it.each([
    undefined,
    { version: '1.0.0' },
    { settings: null },
    { settings: {} },
    { settings: 'text' },
    { settings: { good: { value: 1 }, bad: 'dark' } },
  ])('refuses what holds no settings: %j', (data) => {
    expect(() => settings.import(data as unknown as SettingsImport)).toThrow('无效的设置数据格式');
    expect(settings.getAll()).toEqual({});
  });
});
