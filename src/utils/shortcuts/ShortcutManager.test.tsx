/*
 * Drives the manager of page shortcuts with real key events on the document and its body, while a
 * fake core answers for the stored settings. A test first loads the table through `start` or
 * `initialize`, then registers handlers and presses keys, as a manager that is not initialized
 * ignores them. The cases cover how stored entries are laid over the defaults, who gets a key, how
 * long a listener lives and what an update reports.
 */
import { fireEvent } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { SettingValue } from '../../../common/types/system/setting';
import type { ShortcutEntry } from '../../../common/types/system/shortcut';
import { startFakeCore } from '../../api/fakeCore';
import { DEFAULT_SHORTCUTS } from './defaultShortcuts';
import { ShortcutManager } from './ShortcutManager';

/**
 * Matches the default "Ctrl+S" of `basics.save`; the handler for it is found under `save`, the
 * last part of that id.
 */
const SAVE = { ctrlKey: true, key: 's' };
let manager: ShortcutManager;

beforeEach(() => {
  manager = new ShortcutManager();
});

// The document outlives a test, so a listener left on it would hear the keys of the next one.
afterEach(() => {
  manager.cleanup();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

/**
 * `stored` is what the settings hold for the shortcuts. Without it the core still answers with
 * success, but with no data, and the defaults apply.
 */
async function start(stored?: SettingValue): Promise<void> {
  startFakeCore({ 'setting:get': () => ({ success: true, data: stored }) });
  await manager.initialize();
}

// Of the three stored entries one gets through: `editor.save` is no default id, and null is no
// entry, so `basics.save` keeps its default. The order of ids is checked as well, because it
// decides which entry is asked first for a key.
it('lays the keys of the user over its own, and drops those that it does not know', async () => {
  const newNote = { id: 'global.newNote', type: 'global', defaultKey: 'CmdOrCtrl+N', currentKey: 'Alt+N' };
  await start({
    'editor.save': { ...newNote, id: 'editor.save' },
    'global.newNote': newNote,
    'basics.save': null,
  });
  expect(manager.shortcuts).toEqual({ ...DEFAULT_SHORTCUTS, 'global.newNote': newNote });
  expect(Object.keys(manager.shortcuts)).toEqual(Object.keys(DEFAULT_SHORTCUTS));
});

it.each([[undefined], [{}], [['a']], ['text']])('has its own keys when %j is stored', async (stored) => {
  await start(stored);
  expect(manager.shortcuts).toEqual(DEFAULT_SHORTCUTS);
});

// The fake core has no answer for the settings here. That must cost the user no more than the
// changed keys: the default table is still loaded and Ctrl+S works.
it('saves by key even when the settings cannot be read', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  startFakeCore();
  await manager.initialize();
  const save = vi.fn();
  manager.registerListener(document, { save });
  fireEvent.keyDown(document, SAVE);
  expect(save).toHaveBeenCalledTimes(1);
});

// The handler sits on the body and `hearAbove` on the document, so an event that is stopped at the
// body never reaches the latter.
it('takes a key that has a handler, and leaves all others to the editor', async () => {
  await start();
  const save = vi.fn();
  const hearAbove = vi.fn();
  document.addEventListener('keydown', hearAbove);
  manager.registerListener(document.body, { save, newNote: save });

  // `fireEvent` answers whether the page's own reaction is still to come.
  expect(fireEvent.keyDown(document.body, SAVE)).toBe(false);
  expect(save).toHaveBeenCalledTimes(1);
  expect(hearAbove).not.toHaveBeenCalled();

  expect(fireEvent.keyDown(document.body, { ctrlKey: true, key: 'z' })).toBe(true);
  // It goes through although `newNote` has a handler, since entries of the type `global` are
  // passed over in the page.
  expect(fireEvent.keyDown(document.body, { ctrlKey: true, key: 'n' })).toBe(true); // the core's
  expect(hearAbove).toHaveBeenCalledTimes(2);
  expect(save).toHaveBeenCalledTimes(1);
  document.removeEventListener('keydown', hearAbove);
});

// Ctrl+Z belongs to `basics.undo`, which comes earlier in the table but has no handler here, so
// `format.strike` gets the key. Its error is logged and does not escape from the listener.
it('asks the next entry when the first one with the key has no handler', async () => {
  await start();
  manager.updateShortcuts({ 'format.strike': entry('format.strike', 'Ctrl+Z') });
  const strike = vi.fn(() => {
    throw new Error('gone');
  });
  vi.spyOn(console, 'error').mockImplementation(() => {});
  manager.registerListener(document.body, { 'format.strike': strike });
  fireEvent.keyDown(document.body, { ctrlKey: true, key: 'z' });
  expect(strike).toHaveBeenCalledTimes(1);
  expect(console.error).toHaveBeenCalled();
});

// The second registration removes the first listener, so the first press counts for `second`
// alone. The press after `unregisterListener` counts for nobody, hence 0 and 1.
it('has one listener for a target', async () => {
  await start();
  const [first, second] = [vi.fn(), vi.fn()];
  manager.registerListener(document, { save: first });
  manager.registerListener(document, { save: second });
  fireEvent.keyDown(document, SAVE);
  manager.unregisterListener(document);
  fireEvent.keyDown(document, SAVE);
  expect([first.mock.calls.length, second.mock.calls.length]).toEqual([0, 1]);
});

// The new key is compared with the table as it was before the change, leaving out the entry's own
// id. Bold has Ctrl+B already and is reported, yet the entry is replaced.
it('tells of conflicts and changes the keys all the same', async () => {
  await start();
  expect(manager.updateShortcuts({ 'basics.save': entry('basics.save', 'Ctrl+B') })).toEqual({
    success: true,
    hasConflicts: true,
    conflicts: [
      {
        shortcutId: 'basics.save',
        conflicts: [{ id: 'format.bold', name: '粗体', key: 'Ctrl+B', type: 'local' }],
      },
    ],
  });
  expect(manager.getShortcut('basics.save')?.currentKey).toBe('Ctrl+B');
});

/**
 * Just the fields that the manager needs to match and compare keys.
 */
function entry(id: string, currentKey: string): ShortcutEntry {
  return { id, type: 'local', defaultKey: '', currentKey };
}
