/*
 * Runs the whole customizer against a fake core and checks what it would store. Clicks, pointer
 * events and keys go in through the rendered buttons, and `written` gives the settings of each
 * write in order. The store is shared between tests and is therefore reset before each one.
 */
import { fireEvent, screen, within } from '@testing-library/react';
import { beforeEach, expect, it } from 'vitest';
import { startFakeCore } from '../../../api/fakeCore';
import { useStore } from '../../../store/useStore';
import { renderInPage } from '../../../theme/renderInPage';
import { EditorMenuCustomizer } from './EditorMenuCustomizer';

/**
 * How a list that follows the built-in one is stored.
 */
const DEFAULT = { value: null, type: 'json' };

let written: () => unknown[];

beforeEach(() => {
  const core = startFakeCore({ 'setting:set-multiple': () => ({ success: true, data: {} }) });
  // `asked` lists the arguments of each call; `flat` unwraps them, leaving one object per write.
  written = () => core.asked('setting:set-multiple').flat();
  useStore.setState(useStore.getInitialState());
});

/**
 * Looked up by group first, because a command's name may occur in several of them.
 */
const button = (group: string, name: string) =>
  within(screen.getByRole('group', { name: group })).getByRole('button', { name });

it('stores an empty context menu as a list, and the built-in one as null', () => {
  useStore.setState({ contextMenuItems: ['paste'], aiPanelMode: 'always' });
  renderInPage(<EditorMenuCustomizer />);
  // From `['paste']` this gives `[]`, then `['selectAll']`, then `['undo', 'selectAll']`: added
  // items take their fixed place, not the order of the clicks.
  for (const name of ['粘贴', '全选', '撤销']) fireEvent.click(button('右键菜单', name));
  fireEvent.click(screen.getByText('恢复默认'));
  for (const name of ['粘贴', '粘贴']) fireEvent.click(button('右键菜单', name));

  // Six writes: three clicks, the reset, then paste taken out and put back. The second and fifth
  // are skipped.
  const [emptied, , two, reset, , back] = written();
  expect(emptied).toEqual({ contextMenuItems: { value: [], type: 'array' } });
  expect(two).toEqual({ contextMenuItems: { value: ['undo', 'selectAll'], type: 'array' } });
  expect(reset).toEqual({ toolbarOrder: DEFAULT, floatingPanelItems: DEFAULT, contextMenuItems: DEFAULT });
  expect(back).toEqual({ contextMenuItems: DEFAULT });
  expect(useStore.getState().aiPanelMode).toBe('always');
});

it('changes nothing on a click without a move', () => {
  renderInPage(<EditorMenuCustomizer />);
  // With no pointermove between press and release, the drop has to be ignored.
  fireEvent.pointerDown(button('工具栏', '粗体'));
  fireEvent.pointerUp(window);
  expect(written()).toEqual([]);
});

it('lets the keyboard hide a command and bring it back', () => {
  renderInPage(<EditorMenuCustomizer />);
  fireEvent.keyDown(button('浮动面板（选中文字时出现）', '自由提问'), { key: 'ArrowDown' });
  const hidden = button('回收站（隐藏的项目）', '自由提问');
  // The hidden tile is a new element, so the focus must have been moved to it.
  expect(document.activeElement).toBe(hidden);
  // Going up appends the command to the floating list, which restores the built-in order and so
  // stores null.
  fireEvent.keyDown(hidden, { key: 'ArrowUp' });
  expect(written().at(-1)).toMatchObject({ floatingPanelItems: DEFAULT });
});
