/*
 * Drives the shortcut channels with a ShortcutService on a test database and a recording shell
 * that notes which system-wide keys are held. Each test gets a new shell, window and service; the
 * database stays the same throughout. The tests follow a shortcut through change and reset, the
 * pause while a page records a key, and a key that somebody else already holds.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import type { RequestChannel } from '../../../common/bridge';
import { SettingDAO } from '../../dao/SettingDAO';
import { useTestDatabase } from '../../dao/testDatabase';
import { NoteService } from '../../services/notes/NoteService';
import { SettingsService } from '../../services/settings/SettingsService';
import { ShortcutService } from '../../services/shortcuts/ShortcutService';
import { type DesktopWindow, installShell } from '../../shell';
import { createRecordingShell, type RecordingShell } from '../../shell/recording/RecordingShell';
import { DEFAULT_SHORTCUTS } from '../../utils/shortcutUtils';
import { registerShortcutHandlers } from './shortcutHandlers';

const manager = useTestDatabase();
let recording: RecordingShell;
let page: DesktopWindow;
/**
 * The handlers are given a function that reads this variable, so a test can take the service away
 * after registration by setting it to undefined.
 */
let service: ShortcutService | undefined;
const ask = (channel: RequestChannel, ...args: unknown[]) => recording.channels.ask(page, channel, ...args);

beforeEach(() => {
  recording = createRecordingShell('/nowhere');
  // Has to come before the registration below, so that the handlers land on the channels that
  // ask() uses.
  installShell(recording.shell);
  page = recording.shell.windows.create({ page: 'index', width: 800, height: 600 });
  service = new ShortcutService(new SettingsService(new SettingDAO(manager)), new NoteService(manager));
  registerShortcutHandlers(() => service);
});
afterEach(() => installShell());

it('changes, resets and lists the shortcuts', async () => {
  // The table sent along with the update holds this one shortcut, and becomes what get-all
  // answers. That makes it visible that reset-all brings back the whole set of defaults.
  const save = { ...DEFAULT_SHORTCUTS['editor.save'], currentKey: 'F2' };
  const table = { 'editor.save': save };
  expect(await ask('shortcut:update', 'editor.save', 'F2', 'save-note', table)).toEqual({
    success: true,
    data: save,
  });
  expect(await ask('shortcut:get-all')).toEqual({ success: true, data: table });
  expect(await ask('shortcut:reset', 'editor.save')).toEqual({
    success: true,
    data: DEFAULT_SHORTCUTS['editor.save'],
  });
  expect(await ask('shortcut:reset-all')).toEqual({ success: true, data: DEFAULT_SHORTCUTS });
  expect(await ask('shortcut:get-all')).toEqual({ success: true, data: DEFAULT_SHORTCUTS });
});

it('answers failures as values', async () => {
  expect(await ask('shortcut:reset', 'basics.save')).toEqual({
    success: false,
    error: '未找到快捷键配置: basics.save',
  });
  service = undefined;
  expect(await ask('shortcut:get-all')).toEqual({ success: false, error: '快捷键服务未初始化' });
});

it('lets go of the system-wide keys while a page records, and takes the present ones back', async () => {
  // Reads three keys in a fixed order: the one that global.newNote has at first, one of another
  // shortcut, and the one that global.newNote is changed to.
  const areHeld = () =>
    ['CmdOrCtrl+N', 'CmdOrCtrl+T', 'Ctrl+F2'].map((key) => recording.shell.shortcuts.isRegistered(key));
  await service?.registerAllShortcuts();
  await ask('shortcut:set-recording', true);
  // While paused, the service holds no keys, so changing one cannot meet a refusal yet.
  expect(await ask('shortcut:update', 'global.newNote', 'Ctrl+F2')).not.toHaveProperty('keyRefused');
  expect(areHeld()).toEqual([false, false, false]);
  await ask('shortcut:set-recording', false);
  // After the pause the new key is taken instead of the old: CmdOrCtrl+N stays free, Ctrl+F2 is
  // held, and the untouched CmdOrCtrl+T is back.
  expect(areHeld()).toEqual([false, true, true]);

  await ask('shortcut:set-recording', true);
  // A page that goes away while recording never sends the end of it. The keys come back by
  // themselves, in work that nobody awaits, hence the polling.
  page.destroy();
  await expect.poll(areHeld).toEqual([false, true, true]);
});

it('stores a key that cannot be had, and says so', async () => {
  // Takes the key first, so that the service finds it occupied. The change still counts as a
  // success and is stored; keyRefused is an addition to the answer, not a failure.
  await recording.shell.shortcuts.register('Ctrl+F2', () => {});
  expect(await ask('shortcut:update', 'global.newNote', 'Ctrl+F2')).toMatchObject({
    success: true,
    data: { currentKey: 'Ctrl+F2' },
    keyRefused: true,
  });
  expect(await ask('shortcut:update', 'global.newNote', '')).not.toHaveProperty('keyRefused');
});
