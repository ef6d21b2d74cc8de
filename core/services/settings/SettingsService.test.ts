/*
 * Checks SettingsService against a test database, a recording shell and a fixed clock, comparing
 * its answers with the stored rows and the events it sends. Before each test the table is emptied
 * and given a dark theme and a false auto_save; only then is the service built, because its
 * constructor fills the cache. Calls on `stored` go past the service, which is how tests tell
 * remembered answers from fresh ones.
 */
import { mkdtempSync, readdirSync, readFileSync, rmSync, truncateSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { failure } from '../../../common/testAnswers';
import type { SettingsImport, SettingType, SettingValue } from '../../../common/types/system/setting';
import { SettingDAO } from '../../dao/SettingDAO';
import { useTestDatabase } from '../../dao/testDatabase';
import { installShell } from '../../shell';
import { createRecordingShell, type RecordingShell } from '../../shell/recording/RecordingShell';
import { SettingsService } from './SettingsService';

const manager = useTestDatabase();
const stored = new SettingDAO(manager);
const NOW = Date.parse('2026-03-04T20:00:00Z'); // The next day in Shanghai.

let folder: string;
let desktop: RecordingShell;
let service: SettingsService;
let events: (readonly [name: string, payload?: unknown])[];

beforeEach(() => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  folder = mkdtempSync(path.join(tmpdir(), 'zezar-settings-'));
  desktop = createRecordingShell(folder);
  installShell(desktop.shell);

  manager.getDatabase().exec('DELETE FROM settings');
  stored.setMultiple({ theme: { value: 'dark' }, auto_save: { value: false, type: 'boolean' } });
  // Built after the rows are stored: the constructor reads them into memory, where later tests
  // expect the old 'dark'. The clock stands still, so file names and addresses can be compared
  // exactly.
  service = new SettingsService(stored, desktop.dialogs, () => NOW);
  events = [];
  for (const name of [
    'setting-changed',
    'settings-changed',
    'setting-deleted',
    'settings-reset',
    'settings-imported',
    'cache-reloaded',
  ] as const) {
    // The payload is optional because cache-reloaded sends none. The listener looks up `events`
    // when it runs, so a test may assign a new array midway and still collect.
    service.on(name, (payload?: unknown) => events.push([name, payload]));
  }
});

afterEach(() => {
  installShell();
  vi.restoreAllMocks();
  rmSync(folder, { recursive: true, force: true });
});

describe('setSetting', () => {
  it.each<[string, SettingValue, SettingType, string]>([
    ['any', 5, 'boolean', '无效的boolean类型值'],
    ['any', 'abc', 'number', '无效的number类型值'],
    ['noteHistoryEnabled', 'true', 'boolean', '历史快照开关必须为布尔值'],
    ['noteHistoryIntervalSeconds', 29, 'number', '快照间隔须为 30–3600 秒的整数'],
    ['noteHistoryIntervalSeconds', '60', 'number', '快照间隔须为 30–3600 秒的整数'],
    ['noteHistoryLimit', 501, 'number', '历史版本数量须为 1–500 的整数'],
    ['ai_api_url', 'HTTP://example.org', 'string', 'API地址必须以 http:// 或 https:// 开头'],
    ['ai_api_url', 'https://', 'string', 'API地址必须以 http:// 或 https:// 开头'],
    ['ai_temperature', 2.5, 'number', '温度参数必须在 0-2 之间'],
    ['ai_temperature', 'warm', 'string', '温度参数必须在 0-2 之间'],
    ['ai_limit_max_tokens', 'yes', 'string', '最大输出限制开关必须为布尔值'],
    ['ai_max_tokens', 1.5, 'number', 'Token数必须为 1-128000 的整数'],
    ['auto_save_interval', 999, 'number', '自动保存间隔必须在 1000-300000ms 之间'],
    ['sync_interval', 29_999, 'number', '同步间隔不能少于 30 秒'],
    ['window_width', 399, 'number', '窗口宽度最小 400'],
    ['window_height', '299', 'number', '窗口高度最小 300'],
  ])('refuses %s = %j as %s', async (key, value, type, message) => {
    expect(await service.setSetting(key, value, type)).toEqual(failure(message));
    expect(stored.exists(key)).toBe(false);
    expect(events).toEqual([]);
  });

  // Limits belong to their range, so 3600 and 300000 pass. '1.5' given as a number comes back as
  // 1.5. Plain objects inherit a 'constructor'; a rule lookup that didn't ask for own properties
  // would find that function and break on it.
  it.each<[string, SettingValue, SettingType, SettingValue]>([
    ['noteHistoryIntervalSeconds', 3600, 'number', 3600],
    ['ai_api_url', '', 'string', ''],
    ['ai_api_url', 'http://localhost:11434', 'string', 'http://localhost:11434'],
    ['ai_temperature', '1.5', 'number', 1.5],
    ['ai_limit_max_tokens', 'true', 'boolean', true],
    ['auto_save_interval', 300_000, 'number', 300_000],
    ['constructor', 'no rule', 'string', 'no rule'],
  ])('stores %s = %j as %s', async (key, value, type, readBack) => {
    expect(await service.setSetting(key, value, type)).toEqual({ success: true, data: readBack });
    expect(stored.get(key)?.value).toBe(readBack);
  });

  // 'new' was stored nowhere, so its old value is undefined, and the event carries the converted
  // 7, not the text.
  it('announces the new value with the old one', async () => {
    await service.setSetting('theme', 'light');
    await service.setSetting('new', '7', 'number');
    expect(events).toEqual([
      ['setting-changed', { key: 'theme', value: 'light', oldValue: 'dark' }],
      ['setting-changed', { key: 'new', value: 7, oldValue: undefined }],
    ]);
  });
});

describe('setSettings', () => {
  // An interval of 1 would be refused by setSetting, but grouped writes skip the rules. { x: 1 }
  // has no 'value' key and is taken as the value itself; null is stored as the text 'null'. Five
  // keys give five single events and one for the group, six in all.
  it('takes values alone or with their type, checks none, and announces each and all', async () => {
    const answer = await service.setSettings({
      sync_interval: 1,
      theme: { value: 'light', description: '主题' },
      tags: ['a'],
      place: { x: 1 },
      nothing: null,
    });
    expect(answer).toMatchObject({
      success: true,
      data: {
        sync_interval: { value: 1, type: 'number' },
        theme: { value: 'light', type: 'string', description: '主题' },
        tags: { value: ['a'], type: 'array' },
        place: { value: { x: 1 }, type: 'object' },
        nothing: { value: 'null', type: 'string' },
      },
    });
    expect(events).toHaveLength(6);
    expect(events).toContainEqual(['setting-changed', { key: 'theme', value: 'light', oldValue: 'dark' }]);
    expect(events.at(-1)).toMatchObject(['settings-changed', { oldValues: { theme: 'dark' } }]);
  });

  // The valid theme comes first and still must not be kept: a group is stored whole or not at all.
  // Row, memory and events are checked separately, since each could have changed alone.
  it('writes nothing and says nothing when one value cannot be stored', async () => {
    const answer = await service.setSettings({ theme: 'light', bad: { value: () => {}, type: 'json' } });
    expect(answer).toEqual(failure('无效的json类型值'));
    expect(stored.get('theme')?.value).toBe('dark');
    expect(service.getCachedSetting('theme')).toBe('dark');
    expect(events).toEqual([]);
  });

  // An undefined argument adds no entry, so the stored 'dark' survives. 100 by 50 lies below the
  // minimums that setSetting applies.
  it('keeps the theme that is not given, and any size of a window', async () => {
    await service.setTheme(undefined, '#fff');
    await service.saveWindowState({ width: 100, height: 50, x: -5, y: 0 });
    expect(await service.getThemeSettings()).toEqual({
      success: true,
      data: { theme: 'dark', customThemeColor: '#fff' },
    });
    expect(await service.getWindowSettings()).toEqual({
      success: true,
      data: { window_width: 100, window_height: 50, window_x: -5, window_y: 0 },
    });
  });
});

describe('reading', () => {
  // Both writes bypass the service. 'theme' is remembered and stays 'dark', 'written_elsewhere' is
  // not and gets fetched, 'missing' is in neither place and is left out. getAllSettings then
  // renews the memory.
  it('answers from memory until everything is read afresh', async () => {
    stored.set('theme', 'light');
    stored.set('written_elsewhere', 'found');
    expect(await service.getSetting('theme')).toEqual({ success: true, data: 'dark' });
    expect(await service.getSettings(['theme', 'written_elsewhere', 'missing'])).toEqual({
      success: true,
      data: { theme: 'dark', written_elsewhere: 'found' },
    });
    expect(await service.getAllSettings()).toMatchObject({ success: true, data: { theme: 'light' } });
    expect(await service.getSetting('theme')).toEqual({ success: true, data: 'light' });
  });

  it('forgets what was deleted elsewhere once the memory is reloaded', async () => {
    stored.delete('theme');
    expect(service.hasSetting('theme')).toBe(true);
    expect(await service.reloadCache()).toEqual({ success: true });
    expect(service.hasSetting('theme')).toBe(false);
    expect(await service.getSetting('theme')).toEqual(failure('设置不存在'));
    expect(events).toEqual([['cache-reloaded', undefined]]);
  });

  it('counts a cached false as none', () => {
    expect(service.getCachedSetting('auto_save', 'default')).toBe('default');
    expect(service.getCachedSetting('missing')).toBeNull();
  });

  // Building a service on a closed database must not throw. Its cache stays empty, so a read has
  // to reach the database and fails, while the service filled earlier still answers.
  it('answers a failure while the database is closed', async () => {
    manager.close();
    const lateService = new SettingsService(stored, desktop.dialogs);
    expect(await lateService.getSetting('theme')).toEqual(failure('数据库未初始化'));
    expect(await lateService.reloadCache()).toEqual(failure('数据库未初始化'));
    expect(await service.getSetting('theme')).toEqual({ success: true, data: 'dark' });
  });
});

// A single delete fails without a row, whereas the grouped one passes over 'missing'. Grouped
// deletes announce nothing, hence the one event.
it('deletes settings', async () => {
  expect(await service.deleteSetting('theme')).toEqual({ success: true, message: '设置已删除' });
  expect(await service.deleteSetting('theme')).toEqual(failure('设置不存在'));
  expect(await service.deleteMultipleSettings(['auto_save', 'missing'])).toEqual({ success: true });
  expect(await service.getSettings(['theme', 'auto_save'])).toEqual({ success: true, data: {} });
  expect(events).toEqual([['setting-deleted', { key: 'theme', oldValue: 'dark' }]]);
});

it('resets everything at once', async () => {
  const answer = await service.resetToDefaults();
  expect(answer).toMatchObject({ success: true, data: { theme: { value: 'system' } } });
  expect(service.getCachedSetting('theme')).toBe('system');
  expect(events).toMatchObject([
    ['settings-reset', { oldSettings: { theme: 'dark' }, newSettings: { theme: { value: 'system' } } }],
  ]);
});

it('exports settings, also to a backup file, and imports them', async () => {
  const exported = await service.exportSettings();
  // The name keeps the UTC day, although the clock already shows the next one further east.
  expect(exported).toMatchObject({ success: true, filename: 'Zezar-settings-2026-03-04.json' });

  const backupPath = path.join(folder, 'backups', `settings-backup-${NOW}.json`);
  expect(await service.backupSettings()).toEqual({
    success: true,
    data: { backupPath, timestamp: '2026-03-04T20:00:00.000Z' },
  });
  // The file holds the bare export without an envelope, so it can go straight into importSettings.
  const backup: SettingsImport = JSON.parse(readFileSync(backupPath, 'utf8'));

  await service.setSetting('theme', 'light');
  events = [];
  expect(await service.importSettings(backup)).toMatchObject({ success: true });
  expect(service.getCachedSetting('theme')).toBe('dark');
  expect(events).toMatchObject([['settings-imported', { oldSettings: { theme: 'light' } }]]);

  expect(await service.importSettings({} as SettingsImport)).toEqual(failure('无效的设置数据格式'));
});

describe('the wallpaper', () => {
  // The content decides what is a picture, the name decides the extension: GIF bytes in Sea.PNG
  // end up as current.png. The second file fails the content check before anything is written.
  it('is copied into the user data under one name, where it stays when the next file is no picture', async () => {
    const picture = path.join(folder, 'Sea.PNG');
    writeFileSync(picture, 'GIF89a');
    desktop.dialogs.openAnswers.push([picture]);
    expect(await service.selectWallpaper()).toEqual({
      success: true,
      data: `app://wallpaper/current.png?t=${NOW}`,
    });
    expect(readFileSync(path.join(folder, 'wallpaper', 'current.png'), 'utf8')).toBe('GIF89a');

    writeFileSync(picture, 'no picture');
    desktop.dialogs.openAnswers.push([picture]);
    expect(await service.selectWallpaper()).toEqual(failure('无法读取这张图片'));
    expect(readFileSync(path.join(folder, 'wallpaper', 'current.png'), 'utf8')).toBe('GIF89a');
  });

  it('stays when the choice is cancelled or too large', async () => {
    expect(await service.selectWallpaper()).toEqual(failure('用户取消选择'));

    const picture = path.join(folder, 'huge.png');
    writeFileSync(picture, '');
    // Stretches the empty file to 20971521 bytes, one past the limit. Afterwards not even a
    // wallpaper folder may exist.
    truncateSync(picture, 20 * 1024 * 1024 + 1);
    desktop.dialogs.openAnswers.push([picture]);
    expect(await service.selectWallpaper()).toEqual(failure('图片文件过大'));
    expect(readdirSync(folder)).toEqual(['huge.png']);
  });
});

// Each parses into something other than a record. Unchecked, the text would be split into settings
// named '0' to '3'.
it.each(['"text"', '["a"]', 'null'])('refuses %s in the place of several settings', async (sent) => {
  expect(await service.setSettings(JSON.parse(sent))).toMatchObject({ success: false });
  expect(events).toEqual([]);
});
