/*
 * Tests the toolbar as a user meets it: which buttons a view has, what a press reports to the
 * owner or asks of the core, and how plugin commands behave. showToolbar draws it with a full set
 * of props, of which a test changes the few that matter. The callbacks are mocks, so a press
 * changes no prop. What comes from the main store is put there directly, and the store is reset
 * before each test.
 */
import { act, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { localDay } from '../../../common/dueDay';
import { noteRecord } from '../../../common/testRecords';
import type { ResultEnvelope } from '../../../common/types/result';
import { startFakeCore } from '../../api/fakeCore';
import type { OfferedCommand } from '../../store/main/pluginStore';
import { useStore } from '../../store/useStore';
import { renderInPage } from '../../theme/renderInPage';
import { AppToolbar } from './AppToolbar';
import type { AppToolbarProps } from './appToolbarProps';

beforeEach(() => {
  useStore.setState(useStore.getInitialState(), true);
});

function showToolbar(changes: Partial<AppToolbarProps>) {
  // The month is at its 31st on purpose: adding one month to that date would give 31 February,
  // which rolls over to 3 March.
  const props: AppToolbarProps = {
    onToggleSidebar: vi.fn(),
    sidebarOpen: true,
    showDeleted: false,
    onToggleDeleted: vi.fn(),
    currentView: 'notes',
    todoViewMode: 'quadrant',
    onTodoViewModeChange: vi.fn(),
    todoShowCompleted: false,
    onTodoShowCompletedChange: vi.fn(),
    onCreateTodo: vi.fn(),
    calendarCurrentDate: new Date(2025, 0, 31),
    onCalendarDateChange: vi.fn(),
    calendarShowCompleted: true,
    onCalendarShowCompletedChange: vi.fn(),
    selectedDate: null,
    onSelectedDateChange: vi.fn(),
    calendarViewMode: 'todos',
    onCalendarViewModeChange: vi.fn(),
    ...changes,
  };
  renderInPage(<AppToolbar {...props} />);
  const press = (name: string) => userEvent.click(screen.getByRole('button', { name }));
  return { props, press };
}

/**
 * Icon buttons are named by their label, others by their text. The order is that of the document,
 * so the expected lists also fix the places of the buttons.
 */
const buttonNames = () =>
  screen.getAllByRole('button').map((button) => button.ariaLabel ?? button.textContent);

it.each<[string, Partial<AppToolbarProps>, string[]]>([
  ['notes', {}, ['收起侧栏', 'New', 'Jot', '回收站']],
  ['notes', { showDeleted: true }, ['收起侧栏', '全部恢复', '清空回收站', '回收站设置', '返回笔记']],
  ['settings', { sidebarOpen: false }, ['展开侧栏']],
  ['ai', {}, ['收起侧栏', '新对话']],
  ['timeline', {}, ['收起侧栏', '全部', '今天', '本周', '本月', '最新']],
  ['graph', {}, ['收起侧栏', 'New note']],
])('holds for the view "%s" what belongs to it %o', (currentView, changes, names) => {
  showToolbar({ currentView, ...changes });
  expect(buttonNames()).toEqual(names);
});

describe('in the calendar', () => {
  // The mocked callback leaves the date at 31 January, so both presses count from there: back to 1
  // December 2024, forward to 1 February 2025.
  it('turns the pages from the first of the month', async () => {
    const { props, press } = showToolbar({ currentView: 'calendar' });
    await press('Previous');
    await press('Next');
    expect(props.onCalendarDateChange).toHaveBeenNthCalledWith(1, new Date(2024, 11, 1));
    expect(props.onCalendarDateChange).toHaveBeenNthCalledWith(2, new Date(2025, 1, 1));
  });

  it('makes todos for the selected day', async () => {
    // An hour before midnight: west of Greenwich the UTC date is already 6 March, so only the
    // local day gives the expected string.
    const { props, press } = showToolbar({ currentView: 'calendar', selectedDate: new Date(2025, 2, 5, 23) });
    await press('New');
    expect(props.onCreateTodo).toHaveBeenCalledWith({ due_date: '2025-03-05' });
  });

  it('makes them for today, whose list is shown when no day is selected, and hides completed ones by its own switch', async () => {
    const { props, press } = showToolbar({ currentView: 'calendar' });
    await press('New');
    expect(props.onCreateTodo).toHaveBeenCalledWith({ due_date: localDay(new Date()) });
    await press('Show Completed');
    expect(props.onCalendarShowCompletedChange).toHaveBeenCalledWith(false);
    expect(props.onTodoShowCompletedChange).not.toHaveBeenCalled();
  });
});

it('jots a note down in a window of its own', async () => {
  const core = startFakeCore({
    'note:create': () => ({ success: true, data: noteRecord({ id: 7 }) }),
    'window:create-note-window': () => ({ windowId: 'w' }),
  });
  const { press } = showToolbar({});
  await press('Jot');
  // Opening the window needs the id 7 from the answer to note:create, so it comes some promises
  // after the click and has to be waited for.
  await waitFor(() => expect(core.asked('window:create-note-window')).toEqual([[7, { isNew: true }]]));
});

it('says how much lies in the trash and how long', () => {
  showToolbar({ showDeleted: true });
  expect(screen.getByText('不自动清除')).toBeTruthy();
  // The toolbar isn't drawn again by the test: the new text has to come through its subscription
  // to the store.
  act(() =>
    useStore.setState({
      trashNotes: [1, 2, 3].map((id) => ({ ...noteRecord({ id }), tags: [] })),
      trashPolicy: { days: 30, since: '2025-01-01 00:00:00' },
    }),
  );
  expect(screen.getByText('3 篇 · 删除 30 天后自动清除')).toBeTruthy();
});

describe('commands of plugins', () => {
  // Builds an offered command whose shown fields stand both in raw and beside it. The given fields
  // override only those beside it, so raw keeps the defaults.
  const command = (fields: Partial<OfferedCommand>): OfferedCommand => {
    const shown = {
      title: 'Draw',
      description: '',
      icon: null,
      hidden: false,
      surfaces: ['toolbar:notes'],
      shortcut: null,
      shortcutBinding: null,
    };
    const raw = { ...shown, id: 'draw', group: null };
    return { pluginId: 'p', pluginName: 'P', commandId: 'draw', raw, ...shown, ...fields };
  };

  it('can be run once at a time, and a failure is shown', async () => {
    vi.spyOn(console, 'error').mockImplementation(() => {});
    const alert = vi.spyOn(window, 'alert').mockImplementation(() => {});
    // Holds the core's answer back, so that the button can be looked at while the command is still
    // running.
    let answer = (_refusal: ResultEnvelope<unknown>) => {};
    const core = startFakeCore({
      'plugin-store:execute-command': () =>
        new Promise((resolve) => {
          answer = resolve;
        }),
    });
    useStore.setState({
      pluginCommands: [command({}), command({ commandId: 'x', surfaces: ['toolbar:todos'] })],
    });
    const { press } = showToolbar({});
    await press('Draw');
    const button = screen.getByRole<HTMLButtonElement>('button', { name: 'Draw' });
    expect(button.disabled).toBe(true);
    // The refusal is a fulfilled promise with success false, not a rejection. The button has to
    // become usable again after it.
    await act(async () => answer({ success: false, error: '超时' }));
    expect(button.disabled).toBe(false);
    expect(alert).toHaveBeenCalledWith('Draw失败：超时');
    expect(core.requests).toHaveLength(1);
  });

  it.each([
    [{ shortcut: 'Alt+D' }, 'Draw (Alt+D)'],
    [{ shortcut: { default: 'Alt+E' }, description: 'Draws a lot' }, 'Draws a lot (Alt+E)'],
    [{ shortcut: 'Alt+D', shortcutBinding: binding('Alt+F') }, 'Draw (Alt+F)'],
    [{ shortcut: 'Alt+D', shortcutBinding: binding('') }, 'Draw'],
  ])('tell their key: %o', async (fields, tooltip) => {
    // A binding wins over the command's own shortcut: Alt+F replaces Alt+D. An empty current key
    // means no key at all, so neither Alt+D nor the binding's default Alt+G may appear.
    useStore.setState({ pluginCommands: [command(fields)] });
    showToolbar({});
    await userEvent.hover(screen.getByRole('button', { name: 'Draw' }));
    expect((await screen.findByRole('tooltip')).textContent).toBe(tooltip);
  });

  // A function declaration is hoisted, which is why the table above can already call it.
  function binding(currentKey: string) {
    return {
      pluginId: 'p',
      commandId: 'draw',
      pluginName: 'P',
      title: '',
      description: '',
      defaultKey: 'Alt+G',
      currentKey,
      enabled: true,
    };
  }
});
