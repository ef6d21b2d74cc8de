/*
 * Tries out NoteListPanel as a whole, with the real store and a fake core behind it. The core's
 * answers are worked out from stored at each call, so a test changes what the core holds by
 * assigning a new array. Most checks compare the titles in sight or the state of the store. Tests
 * about timing turn on fake timers before they open the panel and then move the clock with pass.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { Profiler } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { noteRecord } from '../../../common/testRecords';
import type { NoteRecord } from '../../../common/types/notes/note';
import { startFakeCore } from '../../api/fakeCore';
import { setLanguage } from '../../i18n/translate';
import { useStore } from '../../store/useStore';
import { renderInPage } from '../../theme/renderInPage';
import { DragAnimationProvider } from '../../ui/dragAndDrop/DragAnimationProvider';
import type { MultiSelectReport } from '../../ui/lists/multiSelection';
import { NoteListPanel } from './NoteListPanel';

/** What the core holds. */
let stored: readonly NoteRecord[] = [];
/**
 * Finds the notes for note:search-ids, which hands on their ids alone. A test can replace it to
 * hold answers back.
 */
let search = vi.fn<(query: string) => Promise<readonly NoteRecord[]>>();

beforeEach(() => {
  setLanguage('zh-CN');
  // The ids run from 1 to 4. The remainder is 1 for the second and the fourth, so 香蕉 and 梨 carry
  // the tag.
  stored = ['苹果', '香蕉', '樱桃', '梨'].map((title, at) =>
    noteRecord({ id: at + 1, title, tags: at % 2 ? 'work/a' : '' }),
  );
  search = vi.fn(async (query) => stored.filter(({ title }) => title.includes(query)));
  startFakeCore({
    'note:get-all': () => ({
      success: true,
      data: { notes: stored, pagination: { page: 1, limit: 1, total: 1, totalPages: 1 } },
    }),
    'note:get-deleted': () => ({
      success: true,
      data: { notes: [], pagination: { page: 1, limit: 1, total: 0, totalPages: 1 } },
    }),
    'note:search-ids': async (query) => ({
      success: true,
      data: (await search(query)).map(({ id }) => id),
    }),
    'note:delete': (id) => {
      // The note has to go from here too, or a later load would bring it back.
      stored = stored.filter((note) => note.id !== id);
      return { success: true };
    },
  });
  // jsdom lays nothing out, and without a height no row is in sight.
  vi.spyOn(Element.prototype, 'clientHeight', 'get').mockReturnValue(600);
  // The store belongs to its module and outlives a test. With true the state is replaced and not
  // merged, so nothing of the test before remains.
  useStore.setState(useStore.getInitialState(), true);
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

/** Without those of rows that are folding away. */
const titles = () =>
  screen
    .queryAllByRole('listitem')
    .filter((row) => !row.closest('[inert]'))
    .map((row) => row.querySelector('.note-line')?.textContent);
/**
 * getByText throws when the title is missing or found twice. The body is only the answer for a
 * text outside a row.
 */
const row = (title: string) =>
  screen.getByText(title).closest<HTMLElement>('[role=listitem]') ?? document.body;

/**
 * Waits for the notes before it mounts the panel, so that a test finds rows from the start.
 */
async function openPanel(listeners = {}) {
  await useStore.getState().loadNotes();
  return renderInPage(
    <DragAnimationProvider>
      <NoteListPanel {...listeners} />
    </DragAnimationProvider>,
  );
}

/**
 * Needs fake timers. The async form also lets promises settle between the timers, and act has the
 * redraws done before the next check.
 */
async function pass(milliseconds: number) {
  await act(() => vi.advanceTimersByTimeAsync(milliseconds));
}

/**
 * Puts in the whole text with a single change event, so no time goes by between letters.
 */
function type(text: string) {
  fireEvent.change(screen.getByLabelText('搜索笔记...'), { target: { value: text } });
}

it('searches after a pause, and drops every answer that somebody has typed past', async () => {
  vi.useFakeTimers();
  await openPanel();
  const answers = new Map<string, (notes: readonly NoteRecord[]) => void>();
  search.mockImplementation((query) => new Promise((resolve) => answers.set(query, resolve)));

  type('苹');
  await pass(99);
  // The pause lies between 99 and 101 milliseconds: nothing has been asked yet here, and the two
  // that follow send 苹 off.
  expect(search).not.toHaveBeenCalled();
  await pass(2);
  type('苹果'); // while the first search is running
  // The late answer holds three notes, so the list would shrink to three if it were taken.
  answers.get('苹')?.(stored.slice(1));
  await pass(99);
  type('果'); // while the second one waits for its turn
  await pass(600);
  // 苹果 is missing because it was typed over after 99 milliseconds, before its own pause had ended.
  expect([...answers.keys()]).toEqual(['苹', '果']);
  expect(titles()).toHaveLength(4);

  answers.get('果')?.(stored.slice(0, 1));
  await pass(300);
  expect(titles()).toEqual(['苹果']);
  // Links are looked up among all notes, whatever the list shows.
  expect(useStore.getState().notes).toHaveLength(4);

  type('');
  // An emptied field needs no pause: the whole list is back without the clock moving.
  await pass(0);
  expect(titles()).toHaveLength(4);
});

it('lists a note that is written during a search, and of those that come from another computer what fits', async () => {
  vi.useFakeTimers();
  await openPanel();
  type('梨');
  await pass(900);
  // The ids are 9, 10 and 11, and only the last title contains what is searched for.
  const news = ['新的', '别处的', '别处的梨'].map((title, at) => noteRecord({ id: 9 + at, title }));
  stored = [...stored, ...news];
  act(() => {
    useStore.getState().upsertNotesFromMain(news);
    useStore.getState().setSelectedNoteId(9);
  });
  // The opened note 9 is listed at once although it doesn't match. 别处的梨 does match, but it comes
  // in only with a further search, after the pause.
  expect(titles()).toEqual(['新的', '梨']);
  await pass(100);
  expect(titles()).toEqual(['新的', '梨', '别处的梨']);
});

it('goes on listing a note that was begun under a filter when another is opened', async () => {
  await openPanel();
  act(() => useStore.getState().setSearchQuery('tag:work'));
  act(() => {
    useStore
      .getState()
      .upsertNotesFromMain(['新的', '别处的'].map((title, at) => noteRecord({ id: 9 + at, title })));
    useStore.getState().setSelectedNoteId(9);
  });
  act(() => useStore.getState().setSelectedNoteId(2));
  // 新的 stays although note 2 is now the open one, while 别处的, which was not opened, is held back.
  // The filter work also lets the nested tag work/a through.
  expect(titles()).toEqual(['新的', '香蕉', '梨']);
  // Another filter ends the exception: 新的 is judged like the rest and goes.
  act(() => useStore.getState().setSearchQuery('tag:work/a'));
  expect(titles()).toEqual(['香蕉', '梨']);
});

it('takes no note that was still on its way for one that is newer than the search', async () => {
  vi.useFakeTimers();
  await openPanel();
  const all = useStore.getState().notes;
  // Half of the notes are there, as in the middle of a load.
  act(() => useStore.setState({ notes: all.slice(0, 2), isLoading: true }));
  type('苹');
  await pass(900);
  // 樱桃 and 梨 arrive after the search was asked, which alone must not make them count as newly
  // written.
  act(() => useStore.setState({ notes: all, isLoading: false }));
  expect(titles()).toEqual(['苹果']);
});

it('takes a click on a tag as a filter, and goes on with a listed note after a deletion', async () => {
  const user = userEvent.setup();
  await openPanel();
  act(() => useStore.getState().setSearchQuery('tag:work'));
  expect(titles()).toEqual(['香蕉', '梨']);
  // The query has become a filter of the panel and is emptied in the store, while the list stays
  // narrowed.
  expect(useStore.getState().searchQuery).toBe('');

  await user.click(row('香蕉'));
  fireEvent.contextMenu(row('香蕉'));
  await user.click(await screen.findByText('删除笔记'));
  // The selection moves on to 梨, the next one listed, and not to 樱桃 with id 3, which the filter
  // hides.
  await waitFor(() => expect(useStore.getState().selectedNoteId).toBe(4));
  await waitFor(() => expect(titles()).toEqual(['梨']));

  fireEvent.contextMenu(row('梨'));
  await user.click(await screen.findByText('删除笔记'));
  // Two notes are left in the store, but none that is listed, so nothing is opened.
  await waitFor(() => expect(useStore.getState().selectedNoteId).toBeNull());
  expect(useStore.getState().notes).toHaveLength(2);
});

it('draws nothing anew when a reload brings nothing new, and of a long list only what is in sight', async () => {
  stored = Array.from({ length: 10_000 }, (_, at) => noteRecord({ id: at + 1, title: `笔记 ${at}` }));
  await useStore.getState().loadNotes();
  const onDraw = vi.fn();
  renderInPage(
    <DragAnimationProvider>
      <Profiler id="list" onRender={onDraw}>
        <NoteListPanel />
      </Profiler>
    </DragAnimationProvider>,
  );
  // A height of 600 holds about ten slots of 62 pixels, or fifteen of 42 with compact rows, and up
  // to eight more are drawn beyond the edge. The bounds leave room for both.
  expect(titles().length).toBeGreaterThan(5);
  expect(titles().length).toBeLessThan(40);
  // Forgets the first drawings, so that only those caused by the reload count.
  onDraw.mockClear();
  await act(() => useStore.getState().loadNotes());
  expect(onDraw).not.toHaveBeenCalled();
});

it('reports what is selected, all of it, and that nothing is once the list has gone', async () => {
  const reports: MultiSelectReport[] = [];
  const onMultiSelectRefChange = vi.fn();
  const user = userEvent.setup();
  const { unmount } = await openPanel({
    onMultiSelectChange: (report: MultiSelectReport) => reports.push(report),
    onMultiSelectRefChange,
  });
  fireEvent.contextMenu(row('香蕉'));
  await user.click(await screen.findByText('进入多选模式'));
  await user.click(row('苹果'));
  // The ids stand in the order of choosing: 2 came first, through the menu that started the mode.
  await waitFor(() =>
    expect(reports.at(-1)).toMatchObject({ isActive: true, selectedIds: [2, 1], totalCount: 4 }),
  );
  // A click in this mode checks a note without opening it.
  expect(useStore.getState().selectedNoteId).toBeNull();

  act(() => onMultiSelectRefChange.mock.lastCall?.[0].selectAll());
  await waitFor(() => expect(reports.at(-1)?.selectedCount).toBe(4));

  unmount();
  await waitFor(() =>
    expect(reports.at(-1)).toMatchObject({ isActive: false, selectedIds: [], itemType: '笔记' }),
  );
  // The only report of an inactive selection is the one after unmounting, so none was sent before
  // the mode began.
  expect(reports.filter(({ isActive }) => !isActive)).toHaveLength(1);
  expect(onMultiSelectRefChange.mock.lastCall).toEqual([null]);
});

it('is used by keyboard', async () => {
  const user = userEvent.setup();
  await openPanel();
  row('苹果').focus();
  // Down twice and up once ends on the second row, which Enter opens.
  await user.keyboard('{ArrowDown}{ArrowDown}{ArrowUp}{Enter}');
  expect(useStore.getState().selectedNoteId).toBe(2);
  // The other rows are no stops of the Tab key, so it goes to the menu button within the focused
  // row.
  await user.tab();
  await user.keyboard('{Enter}');
  expect(await screen.findByText('置顶笔记')).toBeTruthy();
});
