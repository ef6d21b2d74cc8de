/*
 * Tests the provider against a fake core that knows two notes but hands out just the first by its
 * id. A small consumer prints the context as one line of text, so each test can compare the flags
 * and note titles at once. The stores are shared by the whole module, which is why they are put
 * back after each test.
 */
import { act, cleanup, render, screen, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { noteRecord } from '../../common/testRecords';
import { startFakeCore } from '../api/fakeCore';
import { useStandaloneContext } from '../store/standaloneContext';
import { useStandaloneStore } from '../store/useStandaloneStore';
import { useStore } from '../store/useStore';
import { StandaloneProvider } from './StandaloneProvider';

const own = noteRecord({ id: 1, title: '本窗口', tags: '旅行' });
const other = noteRecord({ id: 2, title: '别处' });
let core: ReturnType<typeof startFakeCore>;

function Content() {
  // An array in a template string is joined by commas, and an empty one gives nothing: without a
  // note the text ends in a space, as in "true false ".
  const { isStandaloneMode, notes, minibarMode } = useStandaloneContext();
  return <p>{`${isStandaloneMode} ${minibarMode} ${notes.map((note) => note.title)}`}</p>;
}

async function open(windowData: { noteId?: number; minibarMode?: boolean } | null) {
  const page = render(
    <StandaloneProvider windowType="note" windowData={windowData}>
      <Content />
    </StandaloneProvider>,
  );
  // The loading text has to be there even for null data, since the provider starts out as loading.
  // The empty act then lets the pending promises settle.
  expect(screen.queryByText('加载中...')).not.toBeNull();
  await act(async () => {});
  expect(screen.queryByText('加载中...')).toBeNull();
  return page;
}

beforeEach(() => {
  const pagination = { page: 1, limit: 100_000, total: 2, totalPages: 1 };
  core = startFakeCore({
    'note:get-by-id': (id) =>
      id === own.id ? { success: true, data: own } : { success: false, error: '笔记不存在' },
    'note:get-all': () => ({ success: true, data: { notes: [own, other], pagination } }),
  });
});

afterEach(() => {
  cleanup();
  // The second argument replaces the whole state instead of merging, so nothing set by a test
  // survives.
  useStandaloneStore.setState(useStandaloneStore.getInitialState(), true);
  useStore.setState({ notes: [], defaultMinibarMode: false });
  vi.unstubAllGlobals();
});

// An explicit false beats a default of true, and a missing value takes the default. Note 3 can't
// be loaded, yet the window stops loading and shows no title.
it.each([
  [{ noteId: 1, minibarMode: false }, true, 'true false 本窗口'],
  [{ noteId: 1 }, true, 'true true 本窗口'],
  [{ noteId: 1, minibarMode: true }, false, 'true true 本窗口'],
  [{ noteId: 3 }, false, 'true false '],
  [null, false, 'true false '],
])('a window opened with %j, small by default: %s, shows "%s"', async (data, defaultMinibarMode, text) => {
  useStore.setState({ defaultMinibarMode });
  const { container } = await open(data);
  expect(container.textContent).toBe(text);
  // The full list is loaded in every case, even when the window has no note of its own.
  expect(useStore.getState().notes).toHaveLength(2);
});

it('reads its note anew when the user comes back', async () => {
  const { container } = await open({ noteId: 1 });
  act(() => useStandaloneStore.getState().applyIncomingNoteUpdate({ ...own, title: '过时的' }));
  // The fake core still holds the first title, so reading the note again replaces the outdated
  // one.
  window.dispatchEvent(new Event('focus'));
  await waitFor(() => expect(container.textContent).toBe('true false 本窗口'));
});

it('takes in changes from elsewhere, and passes on those of the assistant', async () => {
  const { container, unmount } = await open({ noteId: 1 });
  // Returns the event's detail, so that the assertion below can look at it as a return value.
  const hear = vi.fn((event: Event) => event instanceof CustomEvent && event.detail);
  window.addEventListener('ai-notes-updated', hear);

  act(() => core.push('note:updated', { ...own, title: '新标题' }));
  expect(container.textContent).toBe('true false 新标题');

  // The other note isn't the one shown here: the list takes its new title while the window's text
  // stays. Its number 2 arrives in the event as the string "2".
  act(() => core.push('ai:notes-changed', [{ ...other, title: '助手改的' }]));
  expect(container.textContent).toBe('true false 新标题');
  expect(useStore.getState().notes.map((note) => note.title)).toEqual(['新标题', '助手改的']);
  expect(hear).toHaveReturnedWith({ noteIds: ['2'] });

  window.removeEventListener('ai-notes-updated', hear);
  unmount();
  // Each subscription made on mount must be ended on unmount, or the count stays above zero.
  expect(core.listenerCount()).toBe(0);
});

it('fails in the main window', () => {
  // Keeps the expected error out of the test output.
  vi.spyOn(console, 'error').mockImplementation(() => {});
  expect(() => render(<Content />)).toThrow('useStandaloneContext must be used within StandaloneProvider');
});
