/*
 * Sends requests through the setting channels and compares the answers a page gets, with a
 * SettingsService working on a test database. Before a test, the settings table is emptied, three
 * settings of different types are written, and a new service is put into the table object that the
 * handlers were registered with. The long list of requests checks answers alone; the tests after
 * it also read through the DAO, past the service, to see what was stored.
 */
import { writeFileSync } from 'node:fs';
import path from 'node:path';
import { beforeEach, expect, it } from 'vitest';
import type { RequestChannel } from '../../../common/bridge';
import { failure, success } from '../../../common/testAnswers';
import { SettingDAO } from '../../dao/SettingDAO';
import { useTestDatabase } from '../../dao/testDatabase';
import type { ServiceTable } from '../../services/serviceTable';
import { SettingsService } from '../../services/settings/SettingsService';
import { useTestPages } from '../testPages';
import { registerSettingHandlers } from './settingHandlers';

const manager = useTestDatabase();
const stored = new SettingDAO(manager);
const services: ServiceTable = {};
const pages = useTestPages(() => registerSettingHandlers(services));
const { ask } = pages;

beforeEach(() => {
  // The database is shared by the tests of this file, so rows of an earlier one would change
  // counts such as the total of 3 below.
  manager.getDatabase().exec('DELETE FROM settings');
  stored.set('theme', 'dark', 'string', '主题模式');
  stored.set('window_width', 800, 'number');
  stored.set('auto_save', true, 'boolean');
  // The fixed clock dates the exported file name. At 20:00 UTC it is already 5 March in zones four
  // or more hours ahead, so the expected 2026-03-04 holds there as well only if the day is counted
  // in UTC.
  services.settingsService = new SettingsService(stored, pages.recording.dialogs, () =>
    Date.parse('2026-03-04T20:00:00Z'),
  );
});

/**
 * Builds the answer for channels that give whole rows by key. The rows may hold further fields,
 * but the set of keys must match exactly: rows('theme') fails if a second setting is answered.
 */
const rows = (...keys: string[]) =>
  success(Object.fromEntries(keys.map((key) => [key, expect.objectContaining({ key })])));

// An unknown key is a failure when asked for or deleted alone, but is passed over among several:
// 'theme' and 'none' together answer just the theme.
it.each<[RequestChannel, unknown[], unknown]>([
  ['setting:get', ['theme'], success('dark')],
  ['setting:get', ['none'], failure('设置不存在')],
  ['setting:get-multiple', [['theme', 'none']], success({ theme: 'dark' })],
  ['setting:get-all', [], success({ theme: 'dark', window_width: 800, auto_save: true })],
  ['setting:get-by-type', ['number'], rows('window_width')],
  ['setting:get-theme', [], success({ theme: 'dark' })],
  ['setting:get-window', [], success({ window_width: 800 })],
  ['setting:get-editor', [], success({ auto_save: true })],
  ['setting:set', ['theme', 'light'], success('light')],
  ['setting:set', ['ai_temperature', 3], failure('温度参数必须在 0-2 之间')],
  ['setting:set', ['any', Number.NaN], failure('无效的number类型值')],
  ['setting:set-multiple', [{ ai_temperature: 3 }], rows('ai_temperature')],
  ['setting:delete', ['theme'], { success: true, message: '设置已删除' }],
  ['setting:delete', ['none'], failure('设置不存在')],
  ['setting:delete-multiple', [['theme', 'none']], { success: true }],
  ['setting:search', ['主题'], rows('theme')],
  ['setting:get-stats', [], success(expect.objectContaining({ total: 3, cacheSize: 3 }))],
  [
    'setting:export',
    [],
    {
      ...success(expect.objectContaining({ version: '1.0.0' })),
      filename: 'Zezar-settings-2026-03-04.json',
    },
  ],
  ['setting:import', [{ settings: { theme: { value: 'light' } } }], rows('theme')],
  ['setting:import', [{}], failure('无效的设置数据格式')],
  ['setting:select-wallpaper', [], failure('用户取消选择')],
])('%s %j answers', async (channel, args, answer) => {
  expect(await ask(channel, ...args)).toEqual(answer);
});

// The text 'true' must stay a string and not turn into a boolean, and null is kept as the string
// 'null', so it does not read back as null.
it.each([
  [true, 'boolean', true],
  ['true', 'string', 'true'],
  [0.5, 'number', 0.5],
  [[1, 2], 'array', [1, 2]],
  [{ a: 1 }, 'object', { a: 1 }],
  [null, 'string', 'null'],
])('stores %j as %s, alone and among others', async (value, type, readBack) => {
  // The two channels take different ways to a type: for a single value the handler infers it, for
  // several the service gets bare values. Both must end in the same type and value.
  await ask('setting:set', 'alone', value);
  await ask('setting:set-multiple', { 'among others': value });
  expect(stored.get('alone')).toMatchObject({ type, value: readBack });
  expect(stored.get('among others')).toMatchObject({ type, value: readBack });
});

it('leaves only the defaults after a reset', async () => {
  await ask('setting:set', 'mine', 1);
  // The stored settings are read after the answer has arrived, so this compares the answer with
  // the state that the reset left behind.
  expect(await ask('setting:reset-all')).toEqual(success(stored.getAll()));
  expect(stored.get('mine')).toBeNull();
  expect(stored.get('theme')).not.toBeNull();
});

it('answers the address of the wallpaper that the user picks', async () => {
  // The content starts like a GIF while the name says PNG, and the answered address still ends in
  // png: the name decides. The capitals check that the extension is accepted in either case.
  const picture = path.join(pages.folder, 'beach.PNG');
  writeFileSync(picture, 'GIF89a');
  const note = path.join(pages.folder, 'beach.txt');
  // Two visits to the dialog are prepared, used up in this order: first the picture, then a text
  // file, which must be refused although the user picked it.
  pages.recording.dialogs.openAnswers.push([picture], [note]);
  expect(await ask('setting:select-wallpaper')).toEqual(
    success(expect.stringMatching(/^app:\/\/wallpaper\/current\.png\?t=\d+$/i)),
  );
  expect(await ask('setting:select-wallpaper')).toEqual(failure('仅支持 jpg/jpeg/png/gif/bmp/webp 图片'));
});
