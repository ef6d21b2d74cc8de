/*
 * Drives the whole palette as a user would, by keys, typing and clicks, against the real store and
 * a fake core. The helpers find the field by its label and the rows by their role, so the tests
 * depend on the accessible markup and not on component internals. Plugin commands are put into the
 * store before the palette opens, and the outcome is read from the rows, the store, the toasts and
 * the onClose spy.
 */
import { act, fireEvent, screen } from '@testing-library/react';
import { beforeEach, expect, it, vi } from 'vitest';
import { startFakeCore } from '../../api/fakeCore';
import { isUserWriting } from '../../store/followUser';
import type { OfferedCommand } from '../../store/main/pluginStore';
import { useStore } from '../../store/useStore';
import { renderInPage } from '../../theme/renderInPage';
import { collectToasts, resetWindow } from '../testWindow';
import { CommandPalette } from './CommandPalette';
import { shortcutChipLabel } from './shortcutChipLabel';

const raw = {
  id: 'roll',
  title: 'Roll',
  description: '',
  group: null,
  icon: null,
  hidden: false,
  surfaces: [],
  shortcut: { default: 'Alt+R' },
  shortcutBinding: null,
};
/**
 * Its empty description makes the row fall back to the text that names the plugin, by which a
 * later test finds it.
 */
const roll: OfferedCommand = { ...raw, pluginId: 'dice', pluginName: 'Dice', commandId: 'roll', raw };

beforeEach(() => {
  resetWindow();
  startFakeCore({ 'setting:get': () => ({ success: true, data: null }) });
  // The selected row calls this in an effect, and no test here looks at scroll positions.
  Element.prototype.scrollIntoView = () => {};
  vi.spyOn(console, 'error').mockImplementation(() => {});
});

async function openPalette() {
  const onClose = vi.fn();
  const { rerender } = renderInPage(<CommandPalette open onClose={onClose} />);
  // The keys are loaded asynchronously after opening, so a test that went on sooner could meet
  // rows without their chips.
  await screen.findByText('Ctrl + N');
  const setOpen = (open: boolean) => rerender(<CommandPalette open={open} onClose={onClose} />);
  return { onClose, setOpen };
}

const field = () => screen.getByLabelText<HTMLInputElement>('搜索命令');
const search = (value: string) => fireEvent.change(field(), { target: { value } });
/**
 * The async act lets the promises started by a command settle before the test looks at the result.
 */
const press = (key: string, more = {}) => act(async () => fireEvent.keyDown(field(), { key, ...more }));
/**
 * Without an argument the filter is undefined and all rows count; with true only the selected one
 * does.
 */
const titles = (selected?: true) =>
  screen.queryAllByRole('option', { selected }).map((row) => row.querySelector('p')?.textContent);

it('the keys walk the rows in the order shown', async () => {
  useStore.setState({
    currentView: 'todo',
    pluginCommands: [roll, { ...roll, commandId: 'x', hidden: true }],
  });
  const { onClose } = await openPalette();
  const groups = screen.getAllByRole('group').map((group) => group.firstChild?.textContent);
  // Each text is a heading joined to its count. The hidden plugin command is not counted, hence
  // 插件1.
  expect(groups).toEqual(['笔记2', '视图3', '系统2', '插件1', '剪藏1', '文件1', '组件2']);

  // Up from row 0 wraps to the last of the 12 rows. Three steps down then lead through 0 and 1 to
  // 2, the first row of 视图, which switches to the notes.
  await press('ArrowUp');
  expect(titles(true)).toEqual(['浏览组件']);
  for (const key of ['ArrowDown', 'ArrowDown', 'ArrowDown', 'Enter']) await press(key);
  expect(useStore.getState().currentView).toBe('notes');
  expect(onClose).toHaveBeenCalledOnce();
});

it('a search begins at the first row, and is gone at the next opening', async () => {
  const { setOpen } = await openPalette();
  await press('ArrowDown');
  search('MARKDOWN');
  expect([titles(), titles(true)]).toEqual([['新建笔记', '打开文件…'], ['新建笔记']]);
  search('nothing');
  screen.getByText('没有找到匹配的命令');
  setOpen(false);
  setOpen(true);
  // These are the 11 built-in commands, as no plugin command is in the store here.
  expect([field().value, titles().length]).toEqual(['', 11]);
});

it('takes nobody for writing who has chosen a command', async () => {
  await openPalette();
  field().focus();
  await press('t');
  expect(isUserWriting()).toBe(true);
  await press('Enter');
  expect(isUserWriting()).toBe(false);
});

it('leaves the keys to an input method', async () => {
  const { onClose } = await openPalette();
  for (const key of ['ArrowDown', 'Enter', 'Escape']) await press(key, { isComposing: true });
  expect(titles(true)).toEqual(['新建笔记']);
  expect(onClose).not.toHaveBeenCalled();
});

it('a failed plugin command is told and leaves it open, a note that failed is told and closes it', async () => {
  useStore.setState({ pluginCommands: [roll] });
  const toasts = collectToasts();
  const { onClose } = await openPalette();
  screen.getByText('Alt + R');
  await act(async () => fireEvent.click(screen.getByText('来自插件: Dice')));
  expect(onClose).not.toHaveBeenCalled();

  await act(async () => fireEvent.click(screen.getByText('新建画布笔记')));
  expect(toasts).toMatchObject([
    { text: expect.stringMatching(/^Roll失败：./) },
    { text: expect.stringMatching(/^新建画布失败：./) },
  ]);
  // A built-in command closes the palette before it acts, so its failure comes too late to keep it
  // open.
  expect(onClose).toHaveBeenCalled();
});

// CmdOrCtrl contains Cmd and so has to be replaced first. Command stays ⌘ on both systems, as the
// last case shows.
it.each([
  ['CmdOrCtrl+Shift+N', '⌘⇧N', 'Ctrl + Shift + N'],
  ['Meta+Alt+K', '⌘⌥K', 'Win + Alt + K'],
  ['Command+Ctrl+K', '⌘CtrlK', '⌘ + Ctrl + K'],
])('%s reads %s on a Mac and %s elsewhere', (key, onMac, elsewhere) => {
  expect([shortcutChipLabel(key, true), shortcutChipLabel(key, false)]).toEqual([onMac, elsewhere]);
});
