/*
 * Tests the rail as a rendered page together with the stores behind it: opening views, dragging
 * them into an order, the avatar's clicks and the recent notes. The stores are shared by the whole
 * module, so they are reset before each test, and a test that needs notes fills them before it
 * renders. The order of the entries is read from their data-tour attributes. Tables of cases check
 * the functions that pick a greeting and name a note.
 */
import { act, createEvent, fireEvent, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { noteRecord } from '../../../common/testRecords';
import { startFakeCore } from '../../api/fakeCore';
import { toPageNote } from '../../store/main/notes/noteList';
import { useRecentNotesStore } from '../../store/useRecentNotesStore';
import { useStore } from '../../store/useStore';
import { renderInPage } from '../../theme/renderInPage';
import { greetingKey } from './greetings';
import { NavRail } from './NavRail';
import { recentNoteInitial, recentNoteLabel } from './recentNotes';
import { useSidebarOrderStore } from './useSidebarOrderStore';

beforeEach(() => {
  // The order of the entries is persisted here, so it has to go along with the stores.
  localStorage.clear();
  // With true the state is replaced and not merged, so no value from an earlier test survives.
  useStore.setState(useStore.getInitialState(), true);
  useSidebarOrderStore.setState({ order: [] });
  useRecentNotesStore.setState({ recents: [] });
});
afterEach(() => {
  // The avatar test fakes the clock, while others wait for menus and tooltips on the real one.
  vi.useRealTimers();
});

/**
 * The selector returns elements in document order, which is the order of the rail.
 */
const shownViews = () =>
  [...document.querySelectorAll<HTMLElement>('[data-tour]')].map((button) => button.dataset.tour);

describe('the views', () => {
  it('are all there, and a click opens one', async () => {
    renderInPage(<NavRail />);
    expect(shownViews()).toEqual([
      'profile',
      'notes',
      'todo',
      'calendar',
      'timeline',
      'plugins',
      'ai',
      'settings',
    ]);
    await userEvent.click(screen.getByRole('button', { name: 'Todos' }));
    expect(useStore.getState().currentView).toBe('todo');
    expect(screen.getByRole('button', { current: 'page' }).dataset.tour).toBe('todo');
  });

  it('keep the order into which they are dragged', () => {
    renderInPage(<NavRail />);
    drag('profile', 'todo', 'lower');
    expect(shownViews()).toEqual([
      'notes',
      'todo',
      'profile',
      'calendar',
      'timeline',
      'plugins',
      'ai',
      'settings',
    ]);
    drag('ai', 'notes', 'upper');
    // The order holds seven ids. Settings is missing because it has a fixed place at the foot of
    // the rail.
    const order = ['ai', 'notes', 'todo', 'profile', 'calendar', 'timeline', 'plugins'];
    expect(JSON.parse(localStorage.getItem('zezar-sidebar-order') ?? '').state).toEqual({ order });
    // An entry dropped on itself leaves the order as it was.
    drag('ai', 'ai', 'lower');
    expect(useSidebarOrderStore.getState().order).toEqual(order);
  });
});

/** Drops an entry on one half of another. */
function drag(source: string, target: string, half: 'upper' | 'lower'): void {
  const find = (id: string) => document.querySelector(`[data-tour=${id}]`) ?? document.body;
  const data = new Map<string, string>();
  // The same object goes with all events of one drag, so what is written at the start can be read
  // back at the drop.
  const dataTransfer = {
    setData: (type: string, text: string) => data.set(type, text),
    getData: (type: string) => data.get(type) ?? '',
  };
  // The test page has no layout, so the target gets a box by hand: top 100 and height 36 put its
  // middle at 118. A pointer at 105 is then in the upper half and one at 130 in the lower.
  vi.spyOn(find(target), 'getBoundingClientRect').mockReturnValue(new DOMRect(8, 100, 36, 36));
  fireEvent.dragStart(find(source), { dataTransfer });
  for (const kind of ['dragOver', 'drop'] as const) {
    const event = createEvent[kind](find(target), { dataTransfer });
    // Set on the event itself, so the test does not depend on the page's drag events accepting
    // coordinates.
    Object.defineProperty(event, 'clientY', { value: half === 'lower' ? 130 : 105 });
    fireEvent(find(target), event);
  }
}

describe('the avatar', () => {
  it('greets at each click, and opens the developer tools at every seventh', async () => {
    // Nine in the morning by the local clock, to suit the expected greeting. The fake timers also
    // let the test pass over the time for which the message stays.
    vi.useFakeTimers({ now: new Date(2025, 5, 30, 9) });
    const core = startFakeCore({ 'window:toggle-dev-tools': () => ({ success: true }) });
    renderInPage(<NavRail />);
    act(() => useStore.getState().setUserName('小林'));
    const avatar = screen.getByRole('button', { name: '小林' });

    // Six clicks, which only greet; the empty list of requests confirms it. The seventh, below,
    // asks for the developer tools.
    for (let click = 1; click < 7; click++) fireEvent.click(avatar);
    expect(screen.getByRole('status').textContent).toBe('Good morning，小林！');
    expect(core.requests).toEqual([]);
    fireEvent.click(avatar);
    expect(screen.getByRole('status').textContent).toBe('Developer mode enabled');
    expect(core.asked('window:toggle-dev-tools')).toHaveLength(1);
    // Two steps, so that React applies what the first 3000 ms bring about before the other 500
    // run.
    await act(() => vi.advanceTimersByTimeAsync(3000));
    await act(() => vi.advanceTimersByTimeAsync(500)); // It fades out.
    expect(screen.queryByRole('status')).toBeNull();

    // The eighth click greets again, so the developer message does not stick.
    fireEvent.click(avatar);
    expect(screen.getByRole('status').textContent).toContain('Good morning');
  });

  // The hours lie at the edges: 5 is still night and 6 is morning, 11 is morning and 12 is noon.
  // Night holds both 22 and 5, so it cannot be a plain range from low to high.
  it.each([
    [5, 'Night'],
    [6, 'Morning'],
    [11, 'Morning'],
    [12, 'Noon'],
    [18, 'Evening'],
    [22, 'Night'],
  ])('knows the time of day at %i', (hour, time) => {
    expect(greetingKey(hour)).toBe(`profile.greeting${time}`);
  });
});

describe('recent notes', () => {
  const notes = ['Alpha', 'Beta', 'Gamma'].map((title, at) => toPageNote(noteRecord({ id: at + 1, title })));

  // Takes the ids in the order of the visits and renders last, so the rail finds notes and visits
  // in place. Called without ids, it keeps whatever recents the test has set.
  function visit(...ids: number[]): void {
    const { visit } = useRecentNotesStore.getState();
    useStore.setState({ notes });
    for (const id of ids) visit(id);
    renderInPage(<NavRail />);
  }

  it('show the note wherever the window is, also from the trash', async () => {
    // Id 99 belongs to none of the three notes and should get no button, which the count at the
    // end checks.
    visit(1, 2, 99);
    act(() => useStore.setState({ currentView: 'notes', noteTrashOpen: true }));
    await userEvent.click(screen.getByRole('button', { name: 'Beta' }));
    expect(useStore.getState()).toMatchObject({
      currentView: 'notes',
      noteTrashOpen: false,
      selectedNoteId: 2,
    });
    expect(document.querySelectorAll('nav button[aria-label]')).toHaveLength(11);
  });

  it('tell how far the note was read', async () => {
    // The share read is a fraction, shown as a rounded percentage: 0.416 becomes 42%.
    useRecentNotesStore.setState({ recents: [{ id: 1, openedAt: 0, pinned: false, scrollPercent: 0.416 }] });
    visit();
    await userEvent.hover(screen.getByRole('button', { name: 'Alpha' }));
    // The tooltip may take a while to open after the hover, hence the long timeout.
    expect((await screen.findByRole('tooltip', {}, { timeout: 5000 })).textContent).toBe(
      'Alpha阅读 42% · 右键固定/移除',
    );
  });

  it('close others from their menu, but never those that are pinned', async () => {
    visit(1, 2, 3);
    // Above Beta there is now only the pinned Alpha, so closing those above has nothing to act on
    // and is disabled. Below it is Gamma, which may go.
    act(() => useRecentNotesStore.getState().togglePin(1));
    const user = userEvent.setup();
    await user.pointer({ keys: '[MouseRight]', target: screen.getByRole('button', { name: 'Beta' }) });
    const item = async (name: string) => screen.findByRole('menuitem', { name });
    expect((await item('关闭以上')).ariaDisabled).toBe('true');
    await user.click(await item('关闭以下'));
    await waitFor(() => expect(screen.queryByRole('button', { name: 'Gamma' })).toBeNull());
    expect(useRecentNotesStore.getState().recents.map(({ id }) => id)).toEqual([1, 2]);
  });

  // A title of spaces is kept as it is and gets a dot for its initial. Untitled and 无标题 count as
  // no title, so the text is used without its bold marks: eleven letters are cut to nine and three
  // dots. Nine emoji fit uncut although they take 18 UTF-16 units, and the initial is a whole
  // emoji and not half of a pair.
  it.each([
    [{ title: '   ' }, '   ', '·'],
    [{ title: '', note_type: 'whiteboard' as const, content: '{}' }, '画布笔记', '画'],
    [{ title: 'Untitled', content: '**abcdefghijk**' }, 'abcdefghi...', 'a'],
    [{ title: '无标题', content: '😀😀😀😀😀😀😀😀😀' }, '😀😀😀😀😀😀😀😀😀', '😀'],
    [{ title: '', content: '\n' }, '无标题', '无'],
  ])('name a note by its title or its text: %o', (fields, label, initial) => {
    const note = noteRecord({ id: 1, ...fields });
    expect(recentNoteLabel(note)).toBe(label);
    expect(recentNoteInitial(label)).toBe(initial);
  });
});
