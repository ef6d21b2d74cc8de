/*
 * Runs ShortcutService against a test database and a recording shell, so that keys can be pressed,
 * refused and counted without a real desktop. The groups cover registering a table, changing the
 * stored one, the effects of the keys, and the keys of plugin commands. Most checks compare two
 * things that can differ: what the settings store and what the desktop holds.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { ShortcutEntry, ShortcutTable } from '../../../common/types/system/shortcut';
import { NoteDAO } from '../../dao/NoteDAO';
import { SettingDAO } from '../../dao/SettingDAO';
import { useTestDatabase } from '../../dao/testDatabase';
import type { DesktopWindow } from '../../shell';
import { createRecordingShell, type RecordingShell } from '../../shell/recording/RecordingShell';
import { DEFAULT_SHORTCUTS } from '../../utils/shortcutUtils';
import { NoteService } from '../notes/NoteService';
import { SettingsService } from '../settings/SettingsService';
import { ShortcutService } from './ShortcutService';

const manager = useTestDatabase();
let recording: RecordingShell;
let settings: SettingsService;
let notes: NoteService;
let service: ShortcutService;

// A new shell and service for each test, so no held key carries over. The service and the helper
// `stored` use the same database manager, which lets a test read what the service wrote.
beforeEach(() => {
  recording = createRecordingShell('/nowhere');
  settings = new SettingsService(new SettingDAO(manager), recording.dialogs);
  notes = new NoteService(manager);
  service = new ShortcutService(settings, notes, recording.shell);
});
// Spies on prototypes or shared objects would otherwise outlive the test that set them.
afterEach(() => vi.restoreAllMocks());

const press = (accelerator: string) => recording.shell.hear('shortcutPressed', { accelerator });
const held = () => Object.fromEntries(service.getRegisteredShortcuts());
const stored = (key: string) => new SettingDAO(manager).get(key)?.value;

/**
 * The entries are global and quit the program, so a test has to name only ids and keys. An empty
 * key gives an entry that is not registered.
 */
function makeTable(keys: Readonly<Record<string, string>>): ShortcutTable {
  const entry = (id: string, key: string): ShortcutEntry => ({
    id,
    defaultKey: key,
    currentKey: key,
    type: 'global',
    action: 'quit-app',
  });
  return Object.fromEntries(Object.entries(keys).map(([id, key]) => [id, entry(id, key)]));
}

describe('registering a whole table', () => {
  it('holds the system-wide keys of the default table', async () => {
    // The counts add up: 4 registered, 8 skipped and 0 failed make the total of 12.
    const counts = { total: 12, registered: 4, skipped: 8, failed: 0, errors: [] };
    expect(await service.registerAllShortcuts()).toEqual(counts);
    expect(Object.keys(held())).toEqual([
      'global.newNote',
      'global.quickInput',
      'global.quit',
      'global.newTodo',
    ]);
    expect(service.isShortcutRegistered('CmdOrCtrl+N')).toBe(true);
  });

  it('goes on after keys that are taken, doubled or invalid, and lists exactly what it holds', async () => {
    recording.desktop.takenShortcuts.add('Ctrl+1');
    // One case each: a key the desktop refuses, a key that is free, the same key again, a text
    // that is no accelerator, and a key whose name differs between page and desktop.
    const keys = {
      'a.taken': 'Ctrl+1',
      'a.one': 'F2',
      'a.two': 'F2',
      'a.bad': 'F13',
      'a.up': 'Alt+ArrowUp',
    };
    // Parsing JSON gets a null entry past the type checker, as a damaged stored table might hold
    // one. It counts as skipped, not as failed.
    const table = { ...JSON.parse('{"a.broken":null}'), ...makeTable(keys) };
    expect(await service.registerAllShortcuts(table)).toMatchObject({
      registered: 2,
      skipped: 1,
      failed: 3,
      errors: ['a.taken: 注册失败', 'a.two: 注册失败', 'a.bad: 注册失败'],
    });
    expect(held()).toEqual({ 'a.one': 'F2', 'a.up': 'Alt+Up' });

    // F2 belonged to 'a.one' until now. It can go to 'a.two' because a full registration releases
    // the old keys before it takes new ones.
    await service.registerAllShortcuts(makeTable({ 'a.two': 'F2' }));
    expect(held()).toEqual({ 'a.two': 'F2' });
    expect(service.isShortcutRegistered('Alt+ArrowUp')).toBe(false);
  });

  it('does not hold a key that was released while the desktop was asked for it', async () => {
    vi.spyOn(recording.desktop, 'registerShortcut').mockImplementation(async () => {
      // The release does not go through the queue, so it can fall into the middle of a
      // registration. It finds the key because `take` lists it before asking the desktop. Although
      // the desktop then answers true, the id is gone and the result is false.
      service.unregisterShortcut('a.one');
      return true;
    });
    expect(await service.registerShortcut('a.one', 'F2', 'quit-app')).toBe(false);
    expect([held(), service.isShortcutRegistered('F2')]).toEqual([{}, false]);
  });
});

describe('changing the table', () => {
  // The promise is returned so that the default keys are held before a test starts.
  beforeEach(() => service.registerAllShortcuts());

  it('stores a new key and holds it in place of the old one', async () => {
    const entry = await service.updateShortcut('global.newNote', 'Ctrl+ArrowDown');
    // The entry keeps the key as the page names it, 'Ctrl+ArrowDown', while the desktop holds the
    // accelerator 'Ctrl+Down'.
    expect(entry).toEqual({ ...DEFAULT_SHORTCUTS['global.newNote'], currentKey: 'Ctrl+ArrowDown' });
    expect(stored('shortcuts')).toEqual({ ...DEFAULT_SHORTCUTS, 'global.newNote': entry });
    expect(held()).toMatchObject({ 'global.newNote': 'Ctrl+Down' });
    expect(service.isShortcutRegistered('CmdOrCtrl+N')).toBe(false);
  });

  it('releases a key at once when the user clears it', async () => {
    const table = { ...DEFAULT_SHORTCUTS, ...makeTable({ 'global.newNote': '' }) };
    // With a complete table given, that table is stored as it is. The empty key must lead to a
    // release, since `take` returns early on an empty text and would leave the old key in force.
    await service.updateShortcut('global.newNote', '', 'new-note', table);
    expect(held()).not.toHaveProperty(['global.newNote']);
    expect(service.isShortcutRegistered('CmdOrCtrl+N')).toBe(false);
  });

  it('stores a key that another entry holds, and goes without', async () => {
    await service.updateShortcut('global.newNote', 'CmdOrCtrl+T');
    expect((await service.getAllShortcuts())['global.newNote']?.currentKey).toBe('CmdOrCtrl+T');
    // Taking a key releases the entry's old one first. When the new one turns out to belong to
    // 'global.newTodo', nothing is left for this entry.
    expect(held()).not.toHaveProperty(['global.newNote']);
    expect(held()).toMatchObject({ 'global.newTodo': 'CmdOrCtrl+T' });
  });

  it('keeps both of two changes made at the same time', async () => {
    // Each change reads the table, alters it and writes it whole. Without the queue both could
    // read the same old table, and the later write would drop the other change.
    await Promise.all([
      service.updateShortcut('editor.save', 'F2'),
      service.updateShortcut('editor.bold', 'F3'),
    ]);
    const table = await service.getAllShortcuts();
    expect([table['editor.save']?.currentKey, table['editor.bold']?.currentKey]).toEqual(['F2', 'F3']);
  });

  it('adds an entry that is missing', async () => {
    const entry = {
      id: 'global.hide',
      currentKey: 'F2',
      defaultKey: 'F2',
      type: 'global',
      action: 'show-hide-window',
    };
    expect(await service.updateShortcut('global.hide', 'F2', 'show-hide-window')).toEqual(entry);
    expect(held()).toMatchObject({ 'global.hide': 'F2' });
  });

  it('goes back to the defaults, one by one and all at once', async () => {
    await service.updateShortcut('global.newNote', 'F2');
    await service.updateShortcut('editor.save', 'F3');
    expect(await service.resetShortcut('global.newNote')).toEqual(DEFAULT_SHORTCUTS['global.newNote']);
    expect(held()).toMatchObject({ 'global.newNote': 'CmdOrCtrl+N' });
    // Resetting one entry writes it into the stored table, so F3 for 'editor.save' survives until
    // the full reset.
    expect((await service.getAllShortcuts())['editor.save']?.currentKey).toBe('F3');

    await service.resetAllShortcuts();
    expect(stored('shortcuts')).toEqual(DEFAULT_SHORTCUTS);
    await expect(service.resetShortcut('basics.save')).rejects.toThrow('未找到快捷键配置: basics.save');
  });

  it('fails when the table cannot be stored, and keeps the old key', async () => {
    vi.spyOn(settings, 'setSetting').mockResolvedValue({ success: false, error: 'disk full' });
    await expect(service.updateShortcut('global.newNote', 'F2')).rejects.toThrow('disk full');
    await expect(service.resetShortcut('global.newNote')).rejects.toThrow('disk full');
    await expect(service.resetAllShortcuts()).rejects.toThrow('disk full');
    // The table is saved before any key is touched, so a failed save leaves the held keys as they
    // were.
    expect(held()).toMatchObject({ 'global.newNote': 'CmdOrCtrl+N' });
  });

  it('does not write the defaults over a table that it cannot read', async () => {
    vi.spyOn(settings, 'getSettings').mockResolvedValue({ success: false, error: 'locked' });
    await expect(service.updateShortcut('editor.save', 'F2')).rejects.toThrow('locked');
    // Reading for display falls back to the defaults without storing them, whereas a change must
    // fail, or it would save the defaults plus one key.
    expect(await service.getAllShortcuts()).toEqual(DEFAULT_SHORTCUTS);
  });
});

describe('actions', () => {
  let window: DesktopWindow;

  beforeEach(async () => {
    // The window starts hidden, which the tests below rely on: without focus, a quick note opens
    // its own window, and the first press of the show-or-hide key shows this one.
    window = recording.shell.windows.create({ page: 'index', width: 800, height: 600, show: false });
    await window.loaded;
    const bringForward = () => {
      window.show();
      window.focus();
    };
    const putAway = async () => window.hide();
    service.setMainWindow({ current: window, bringForward, putAway });
    await service.registerAllShortcuts();
  });

  it('asks the main window for a new note, and then brings it forward', async () => {
    press('CmdOrCtrl+N');
    // The message is sent during the press itself, so it can be checked at once. The window comes
    // forward later, hence the polling.
    expect(recording.pages.pushed).toEqual([
      { windowId: window.id, channel: 'create-new-note', payload: undefined },
    ]);
    await expect.poll(() => window.isFocused()).toBe(true);
  });

  it('opens a quick note that every list hears of', async () => {
    const created: number[] = [];
    const opened: number[] = [];
    notes.on('note-created', ({ id }) => created.push(id));
    // `push` returns the new length, so this records the id of the note and also makes a window
    // id, 'note-1' for the first.
    const createNoteWindow = async (id: number) => ({ windowId: `note-${opened.push(id)}` });
    service.setWindowManager({ createNoteWindow });
    press('CmdOrCtrl+Shift+N');
    await expect.poll(() => opened).toHaveLength(1);
    expect(opened).toEqual(created);
    // The length was checked above, so the 0 only satisfies the type.
    expect(new NoteDAO(manager).findById(opened[0] ?? 0)).toMatchObject({ title: '', content: '' });
  });

  it('leaves a quick note to the main window while that has the keyboard', async () => {
    window.show();
    await expect.poll(() => window.isFocused()).toBe(true);
    press('CmdOrCtrl+Shift+N');
    // No window manager is set here, so the separate window could not open. The message shows that
    // the page was asked instead.
    expect(recording.pages.pushed.map(({ channel }) => channel)).toEqual(['quick-input']);
  });

  it('hides the window in front, and shows a hidden one', async () => {
    await service.registerShortcut('global.hide', 'F2', 'show-hide-window');
    // The first press shows and focuses the hidden window, the second finds it in front and hides
    // it, the third shows it again.
    const seen = [1, 2, 3].map(() => {
      press('F2');
      return window.isVisible();
    });
    expect(seen).toEqual([true, false, true]);
  });

  it('quits through the sequence that can be refused', () => {
    // The listener refuses only the first attempt. The count stays 0 then, and reaches 1 when the
    // second attempt goes through.
    recording.program.once('before-quit', (event) => event.preventDefault());
    service.handleShortcutAction('quit-app', 'global.quit');
    expect(recording.program.quits).toBe(0);
    service.handleShortcutAction('quit-app', 'global.quit');
    expect(recording.program.quits).toBe(1);
  });
});

describe('plugin commands', () => {
  const greet = { id: 'greet', title: 'Greet', pluginName: 'Hello', shortcut: 'Ctrl+Alt+P' };
  const id = 'plugin:hello:greet';

  it('runs the command, and outlives a full registration', async () => {
    // The command fails on purpose. If the rejection were not caught inside the service, vitest
    // would report it as an unhandled error.
    const executeCommand = vi.fn().mockRejectedValue(new Error('not running'));
    service.setPluginManager({ executeCommand });
    const binding = await service.registerPluginCommand('hello', greet);
    expect(binding).toMatchObject({ defaultKey: 'Ctrl+Alt+P', currentKey: 'Ctrl+Alt+P', enabled: true });
    await service.registerAllShortcuts();
    press('Ctrl+Alt+P');
    expect(executeCommand.mock.calls).toEqual([['hello', 'greet']]);
    expect(held()).toMatchObject({ [id]: 'Ctrl+Alt+P' });
  });

  it('loses a key that the table wants too', async () => {
    await service.registerPluginCommand('hello', { ...greet, shortcut: 'CmdOrCtrl+N' });
    expect(held()).toEqual({ [id]: 'CmdOrCtrl+N' });
    // The full registration frees the key, gives it to 'global.newNote' from the table, and only
    // then tries the plugin again, which finds it taken.
    await service.registerAllShortcuts();
    expect(held()).toMatchObject({ 'global.newNote': 'CmdOrCtrl+N' });
    expect(held()).not.toHaveProperty([id]);
  });

  it('frees the key of a stopped plugin, keeps the choice of the user, and forgets it with the plugin', async () => {
    // Another plugin's binding and a value that is no binding at all. Both must come through the
    // registrations and the removal unchanged.
    const others = { 'other:a': { pluginId: 'other', commandId: 'a', currentKey: 'F7' }, broken: 'text' };
    await settings.setSetting('pluginShortcuts', others, 'json');
    await Promise.all([
      service.registerPluginCommand('hello', greet),
      service.registerPluginCommand('hello', { id: 'wave', shortcut: { key: 'F8' } }),
    ]);
    await service.disablePluginCommands('hello');
    // Disabling frees the keys but leaves the bindings stored. Only the removal below deletes
    // them.
    expect(held()).toEqual({});
    expect(stored('pluginShortcuts')).toMatchObject({
      ...others,
      'hello:greet': { currentKey: 'Ctrl+Alt+P' },
      'hello:wave': { defaultKey: 'F8', currentKey: '' },
    });

    await service.removePluginCommands('hello');
    expect(stored('pluginShortcuts')).toEqual(others);
    expect(service.getPluginCommandBinding('hello', 'greet')).toBeNull();
  });

  // An empty key and a disabled one are both choices. Registering the command again must not put
  // its default 'Ctrl+Alt+P' in their place.
  it.each([{ currentKey: '' }, { currentKey: 'F9', enabled: false }])(
    'respects the choice %j',
    async (choice) => {
      await settings.setSetting('pluginShortcuts', { 'hello:greet': choice }, 'json');
      const binding = await service.registerPluginCommand('hello', greet);
      expect(binding).toMatchObject(choice);
      expect(held()).toEqual({});
    },
  );

  it.each(['Enter', 'Shift+A'])(
    'leaves %s, which texts are written with, to every program',
    async (shortcut) => {
      await service.registerPluginCommand('hello', { ...greet, shortcut });
      expect(held()).toEqual({});
      // This registration starts from the binding that the first one stored, and still the
      // plugin's new key is the one held.
      await service.registerPluginCommand('hello', { ...greet, shortcut: 'Ctrl+Alt+R' });
      expect(held()).toEqual({ [id]: 'Ctrl+Alt+R' });
    },
  );

  it('does not write over bindings that it cannot read', async () => {
    // The spy lets calls through and only records them, so it would notice a write.
    const write = vi.spyOn(settings, 'setSetting');
    vi.spyOn(settings, 'getSettings').mockResolvedValue({ success: false, error: 'locked' });
    expect(await service.registerPluginCommand('hello', greet)).toBeNull();
    expect(write).not.toHaveBeenCalled();
  });
});
