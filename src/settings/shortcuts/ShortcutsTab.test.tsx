/*
 * Runs the whole tab against a fake core and the real shortcut manager, with key events fired at
 * one field. Each test starts a recording, presses keys, and then looks at what the core was
 * asked, what the page shows or which key the manager holds. The keyup that each one fires
 * matters: a capture ends only after the key is let go, and the count of captures is shared by all
 * tests.
 */
import { act, fireEvent, screen } from '@testing-library/react';
import { beforeEach, expect, it, vi } from 'vitest';
import type { ShortcutUpdateAnswer } from '../../../common/types/system/shortcut';
import { startFakeCore } from '../../api/fakeCore';
import { DEFAULT_SHORTCUTS } from '../../utils/shortcuts/defaultShortcuts';
import { shortcutManager } from '../../utils/shortcuts/ShortcutManager';
import { PAGE_ANSWERS, renderTab } from '../shared/renderTab';
import { ShortcutsTab } from './ShortcutsTab';

/**
 * Hoisted because the mock's factory runs before the module's ordinary constants exist. The same
 * object serves as the mocked module, so a test can switch the platform by setting `isMac`.
 */
const system = vi.hoisted(() => ({ isMac: false }));
vi.mock('../../store/main/isMac', () => system);

// The manager outlives a test, so a key recorded in one would still hold in the next.
beforeEach(() => shortcutManager.initialize(DEFAULT_SHORTCUTS));

async function startRecording(answer: ShortcutUpdateAnswer = { success: true }, stored: object = {}) {
  const core = startFakeCore({
    ...PAGE_ANSWERS,
    'setting:get': () => ({ success: true, data: stored }),
    'shortcut:update': () => answer,
    'shortcut:set-recording': () => ({ success: true }),
  });
  await renderTab(<ShortcutsTab />);
  fireEvent.click(field());
  return core;
}

/**
 * The label ends with the current keys, which change, so only its beginning is matched. The `^`
 * leaves out the clear and restore buttons, whose labels contain the same name further on.
 */
const field = () => screen.getByLabelText(/^新建待办：/);
const press = (keys: KeyboardEventInit) => act(async () => fireEvent.keyDown(field(), keys));
const keyInForce = () => shortcutManager.getShortcut('global.newTodo')?.currentKey;

// Meta counts as Ctrl here because `isMac` is false. Rows with undefined must leave the recording
// running: they lack a modifier or a main key, or make a combination that is not accepted.
it.each([
  [{ key: 'g', metaKey: true, shiftKey: true }, 'Ctrl+Shift+G'],
  [{ key: ' ', altKey: true }, 'Alt+Space'],
  [{ key: 'F5', shiftKey: true }, 'Shift+F5'],
  [{ key: 'Enter' }, undefined],
  [{ key: 'G', shiftKey: true }, undefined],
  [{ key: 'g' }, undefined],
  [{ key: 'Shift', shiftKey: true }, undefined],
  [{ key: '!', ctrlKey: true, shiftKey: true }, undefined],
])('records %j as %s', async (keys, combination) => {
  const core = await startRecording();
  await press(keys);
  expect(core.asked('shortcut:update')[0]?.[1]).toBe(combination);
  expect(field().ariaPressed).toBe(String(combination === undefined));
  // Without it the key would count as held, the capture would outlast the test, and a later one
  // would not see the core told that recording began.
  fireEvent.keyUp(window);
});

it('records Command as itself on macOS, where it is another key than Control', async () => {
  system.isMac = true;
  const core = await startRecording();
  await press({ key: 'g', metaKey: true });
  // Set back before the checks, so that a failing one doesn't leave the other tests on macOS.
  system.isMac = false;
  expect(core.asked('shortcut:update')[0]?.[1]).toBe('Cmd+G');
  fireEvent.keyUp(window);
});

it('keeps a conflicting key from everybody, and takes the system-wide keys back once it is let go', async () => {
  const core = await startRecording();
  const hear = vi.fn();
  document.addEventListener('keydown', hear);
  await press({ key: 'q', ctrlKey: true });
  // The first press ended the recording, so this repeat is swallowed by the capture that waits for
  // the key to be let go.
  await press({ key: 'q', ctrlKey: true, repeat: true });
  document.removeEventListener('keydown', hear);
  expect(hear).not.toHaveBeenCalled();
  expect(screen.getAllByText('快捷键冲突：与"退出应用"冲突')).toHaveLength(2);
  expect(core.asked('shortcut:update')).toEqual([]);
  // No [false] yet: Q is still held, and the system-wide keys would answer to it.
  expect(core.asked('shortcut:set-recording')).toEqual([[true]]);
  fireEvent.keyUp(window);
  expect(core.asked('shortcut:set-recording')).toEqual([[true], [false]]);
});

it('goes back to the former key when the save fails', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  await startRecording({ success: false, error: 'disk full' });
  await press({ key: 'g', ctrlKey: true });
  fireEvent.keyUp(window);
  screen.getByText('更新快捷键失败');
  // The manager holds the combination as stored; the field's text is that of two `kbd` elements,
  // hence no plus sign.
  expect([keyInForce(), field().textContent]).toEqual(['CmdOrCtrl+T', 'CtrlT']);
});

it('warns of a key that the system refused', async () => {
  await startRecording({ success: true, keyRefused: true });
  await press({ key: 'g', ctrlKey: true });
  fireEvent.keyUp(window);
  expect(screen.getAllByText(/已被其他程序占用/)).toHaveLength(2);
  // The refused key is kept all the same, but the notice of success stays away.
  expect([screen.queryByText('快捷键已更新'), keyInForce()]).toEqual([null, 'Ctrl+G']);
});

it('keeps the keys that another computer has changed meanwhile', async () => {
  const quit = { ...DEFAULT_SHORTCUTS['global.quit'], currentKey: 'Ctrl+Alt+Q' };
  const core = await startRecording({ success: true }, { 'global.quit': quit });
  await act(async () => core.push('sync:error', { message: 'cut off' }));
  await press({ key: 'g', ctrlKey: true });
  fireEvent.keyUp(window);
  // The table sent along must hold the other computer's key, or saving one shortcut would
  // overwrite another with its old value.
  expect(core.asked('shortcut:update')[0]?.[3]).toMatchObject({
    'global.quit': { currentKey: 'Ctrl+Alt+Q' },
  });
});
