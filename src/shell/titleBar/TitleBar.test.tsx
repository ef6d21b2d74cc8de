/*
 * Tests the title bar and its helpers against a fake core that answers the bridge's requests and
 * can push events. The pin tests go through the whole bar, from click or event to the pressed
 * button. Titles are read as the text of the banner, while layout and shortcut hints are checked
 * as plain functions. The main store and the core are set up anew before each test.
 */
import { act, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { beforeEach, expect, it } from 'vitest';
import { noteRecord } from '../../../common/testRecords';
import { startFakeCore } from '../../api/fakeCore';
import { toPageNote } from '../../store/main/notes/noteList';
import { useStandaloneStore } from '../../store/useStandaloneStore';
import { useStore } from '../../store/useStore';
import { renderInPage } from '../../theme/renderInPage';
import { AiCommandCenterButton } from './AiCommandCenterButton';
import { getBarLayout } from './barLayout';
import { formatShortcutHint } from './formatShortcutHint';
import { TitleBar } from './TitleBar';

/**
 * The fake core reads this variable when it is asked, so a test can put another promise here after
 * the core has started, as long as it does so before drawing the bar.
 */
let isOnTop: Promise<boolean>;
let core: ReturnType<typeof startFakeCore>;

beforeEach(() => {
  useStore.setState(useStore.getInitialState(), true);
  isOnTop = Promise.resolve(false);
  core = startFakeCore({
    'window:is-always-on-top': () => isOnTop,
    'window:toggle-always-on-top': () => true,
  });
});

const isPinned = () => screen.queryByRole('button', { pressed: true, name: 'Stop keeping on top' }) !== null;

// The click raises the pin's state through the toggle's answer, true. The event then lowers it
// without any click.
it('has its pin down while the window is on top, whoever put it there', async () => {
  renderInPage(<TitleBar />);
  await userEvent.click(screen.getByRole('button', { name: 'Always on top' }));
  expect(isPinned()).toBe(true);
  act(() => core.push('window:always-on-top-changed', false));
  expect(isPinned()).toBe(false);
});

it('believes a change rather than an older answer', async () => {
  // The executor of a promise runs at once, so this placeholder is replaced by the real resolver
  // before the bar is drawn.
  let answer = (_isOnTop: boolean) => {};
  isOnTop = new Promise((resolve) => {
    answer = resolve;
  });
  renderInPage(<TitleBar />);
  act(() => core.push('window:always-on-top-changed', true));
  // The event came first, so the late false must be dropped. The asynchronous act lets the
  // promise's callbacks run before the check.
  await act(async () => answer(false));
  expect(isPinned()).toBe(true);
});

const note = toPageNote(noteRecord({ id: 4, title: '  ' }));

it.each([
  ['note', [note], '未命名笔记'],
  ['note', [{ ...note, title: ' Trip ' }], 'Trip'],
  ['note', [], '笔记'],
  ['todo', [], '待办'],
  ['focus', [], 'Zezar'],
])('names a %s window with the notes %o "%s"', (windowType, notes, title) => {
  // The store of secondary windows isn't reset between tests, so each row sets both fields that
  // the title depends on.
  useStandaloneStore.setState({ notes, selectedNoteId: 4 });
  renderInPage(<TitleBar isStandalone windowType={windowType} />);
  expect(screen.getByRole('banner').textContent).toBe(title);
});

it('keeps only its buttons in a window that is a small bar', () => {
  renderInPage(<TitleBar isStandalone windowType="todo" isMinibarMode />);
  expect(screen.getByRole('banner').textContent).toBe('');
  expect(screen.queryByRole('button', { name: 'Minibar Mode' })).not.toBeNull();
});

it.each([
  ['windows', false, { left: 6, right: 140, buttons: 'right' }],
  ['mac', false, { left: 76, right: 12, buttons: 'left' }],
  // The system's frame has the buttons.
  ['windows', true, { left: 6, right: 12 }],
  ['mac', true, { left: 6, right: 12 }],
] as const)('leaves room for the window buttons: %s, system frame: %s', (style, hasSystemFrame, layout) => {
  // With a system frame the result has no buttons field, whatever the style, and both ends keep
  // just their margins.
  expect(getBarLayout(style, hasSystemFrame)).toEqual(layout);
});

it('opens the assistant, and tells its key', async () => {
  renderInPage(<AiCommandCenterButton />);
  await userEvent.click(screen.getByRole('button', { name: '打开 ZezarAI' }));
  expect(useStore.getState().aiCommandCenterOpen).toBe(true);
  // After the click the label says that it closes, so the pattern leaves the first word open.
  expect((await screen.findByRole('tooltip')).textContent).toMatch(/ZezarAI（Ctrl\+K）/);
  act(() => useStore.getState().setAiCommandCenterEnabled(false));
  expect(screen.queryByRole('button')).toBeNull();
});

// On a Mac the pluses go and only CmdOrCtrl becomes a sign: Shift stays a word.
it.each([
  ['CmdOrCtrl+Shift+K', true, '⌘ShiftK'],
  ['CmdOrCtrl+Shift+K', false, 'Ctrl+Shift+K'],
  ['Alt+A', false, 'Alt+A'],
])('writes the key %s (on a Mac: %s) as %s', (key, onMac, hint) => {
  expect(formatShortcutHint(key, onMac)).toBe(hint);
});
