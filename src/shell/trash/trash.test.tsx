/*
 * Runs the trash's buttons, list and preview together against a fake core, since they work on one
 * store. openTrash sets up the answers, renders the three and waits for the load. The tests then
 * act as a user would and check the screen, the store and the calls that reached the core.
 */
import { act, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { noteRecord } from '../../../common/testRecords';
import type { NoteRecord } from '../../../common/types/notes/note';
import { startFakeCore } from '../../api/fakeCore';
import { useStore } from '../../store/useStore';
import { renderInPage } from '../../theme/renderInPage';
import { ErrorProvider } from '../../ui/notify/ErrorProvider';
import { TrashActions } from './TrashActions';
import { TrashNoteList } from './TrashNoteList';
import { TrashNotePreview } from './TrashNotePreview';

// Renders the raw content in a paragraph, so the tests can look for the text without real Markdown
// rendering.
vi.mock('../../markdown/preview/MarkdownPreview', () => ({
  MarkdownPreview: ({ content }: { readonly content: string }) => <p>{content}</p>,
}));

const WINDOW_HEIGHT = 580;

beforeEach(() => {
  // The second argument replaces the state instead of merging, so nothing is left over from the
  // test before.
  useStore.setState(useStore.getInitialState(), true);
  // The list draws what is in sight, and here nothing has a size of its own.
  vi.spyOn(Element.prototype, 'clientHeight', 'get').mockReturnValue(WINDOW_HEIGHT);
  // Assigned directly and not spied on, so restoreAllMocks leaves it in place.
  HTMLElement.prototype.scrollTo = () => {};
});
afterEach(() => {
  vi.restoreAllMocks();
});

/**
 * The bold marks split the word, so finding 'tulips' shows that the search looks across Markdown.
 */
const plan = noteRecord({ id: 1, title: '春天的计划', content: 'Tu**lips**', tags: '家,花' });
const meeting = noteRecord({ id: 2, title: 'Meeting', content: '预算' });

/** A core whose trash holds the notes. Without `isBroken` it does what it is asked. */
async function openTrash(notes: readonly NoteRecord[], { isBroken = false } = {}) {
  // One answer for the calls whose result carries no data.
  const answer = isBroken ? ({ success: false, error: '数据库已锁定' } as const) : { success: true as const };
  const core = startFakeCore({
    'note:get-deleted': () => ({
      success: true,
      data: { notes, pagination: { page: 1, limit: 100_000, total: notes.length, totalPages: 1 } },
    }),
    'note:get-trash-policy': () => ({ success: true, data: { days: 0, since: '2025-01-01 00:00:00' } }),
    'note:get-all': () => ({
      success: true,
      data: { notes: [], pagination: { page: 1, limit: 100_000, total: 0, totalPages: 1 } },
    }),
    'note:restore': () =>
      isBroken ? { success: false, error: '数据库已锁定' } : { success: true, data: plan },
    'note:batch-restore': () => answer,
    'note:batch-delete': () => answer,
    'note:permanent-delete': () => answer,
    'note:empty-trash': () =>
      isBroken ? { success: false, error: '数据库已锁定' } : { success: true, data: { count: 11, ids: [1] } },
  });
  renderInPage(
    <ErrorProvider>
      <TrashActions />
      <TrashNoteList />
      <TrashNotePreview />
    </ErrorProvider>,
  );
  // The list loads on mount; without this wait a test could act on a trash that is still empty.
  await waitFor(() => expect(useStore.getState().trashLoaded).toBe(true));
  return { core, user: userEvent.setup() };
}

it('finds notes by their text, and shows the one that is chosen', async () => {
  const { user } = await openTrash([plan, meeting]);
  expect(await screen.findAllByRole('listitem')).toHaveLength(2);
  const search = screen.getByRole('textbox', { name: '搜索回收站' });
  // Spaces at the ends and capitals mustn't matter.
  await user.type(search, ' TULIPS ');
  await waitFor(() => expect(screen.queryByText('Meeting')).toBeNull());

  await user.click(screen.getByRole('listitem'));
  expect(screen.getByRole('heading', { name: '春天的计划' })).toBeTruthy();
  expect(screen.getByText('#家 #花')).toBeTruthy();

  // Added to the text already typed, which makes 'TULIPS x' after trimming and matches nothing.
  await user.type(search, 'x');
  expect(await screen.findByText('没有匹配的笔记')).toBeTruthy();
  // The search hides every row, yet restoring all still applies to the whole trash.
  expect(screen.getByText<HTMLButtonElement>('全部恢复').disabled).toBe(false);
});

// With 5000 notes and a height of 580, fewer than 40 rows proves that the list draws just a part.
it('draws no more rows for a large trash than fit into the window', async () => {
  await openTrash(Array.from({ length: 5000 }, (_, id) => noteRecord({ id: id + 1, title: `Note ${id}` })));
  expect((await screen.findAllByRole('listitem')).length).toBeLessThan(40);
});

it('restores from the menu of a row, and deletes for good only what the user confirms', async () => {
  const { core, user } = await openTrash([plan, meeting]);
  await user.click(await screen.findByText('春天的计划'));
  // The plan is selected, but the menu is opened on the other row and must act on that one.
  await user.pointer({ keys: '[MouseRight]', target: screen.getByText('Meeting') });
  await user.click(await screen.findByRole('menuitem', { name: '恢复' }));
  expect(await screen.findByText('已恢复「Meeting」')).toBeTruthy();
  // One inner array per call, holding its arguments: a single call with id 2.
  expect(core.asked('note:restore')).toEqual([[2]]);

  const destroy = async (answer: string) => {
    await user.click(screen.getByRole('button', { name: '永久删除' }));
    const question = await screen.findByRole('dialog');
    expect(question.textContent).toContain('「春天的计划」将被彻底删除，无法恢复。');
    // While the dialog is open MUI hides the rest from the accessibility tree, so '永久删除' finds the
    // dialog's button and not the banner's.
    await user.click(screen.getByRole('button', { name: answer }));
    await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
  };
  await destroy('取消');
  // Cancelling must not reach the core at all.
  expect(core.asked('note:permanent-delete')).toEqual([]);
  await destroy('永久删除');
  expect(core.asked('note:permanent-delete')).toEqual([[1]]);
  expect(await screen.findByText('回收站是空的')).toBeTruthy();
  // The deleted note was the selected one, so the preview falls back to its hint.
  expect(screen.getByText(/选择一篇笔记查看内容/)).toBeTruthy();
});

// The two numbers differ on purpose: the question counts the 2 notes in the store, the message
// repeats the 11 from the core's answer.
it('empties the trash, and tells how much the core has deleted', async () => {
  const { user } = await openTrash([plan, meeting]);
  await user.click(screen.getByText('清空回收站'));
  expect(await screen.findByText('回收站中的 2 篇笔记将被彻底删除，无法恢复。')).toBeTruthy();
  await user.click(screen.getByRole('button', { name: '清空' }));
  expect(await screen.findByText('已清空回收站（11 篇）')).toBeTruthy();
});

it('restores all, and takes that back', async () => {
  const { core, user } = await openTrash([plan, meeting]);
  await user.click(screen.getByText('全部恢复'));
  await user.click(await screen.findByRole('button', { name: '撤销' }));
  // Undoing moves the notes back with one call, whose single argument is the array of both ids.
  await waitFor(() => expect(core.asked('note:batch-delete')).toEqual([[[1, 2]]]));
});

it('shows why something failed, and keeps the notes', async () => {
  // Keeps the expected failure out of the test output; afterEach takes the spy off again.
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const { user } = await openTrash([plan, meeting], { isBroken: true });
  await user.click(screen.getByText('全部恢复'));
  expect(await screen.findByText('数据库已锁定')).toBeTruthy();
  expect(useStore.getState().trashNotes).toHaveLength(2);
});

it('tells that a whiteboard must be restored first, and that a note holds nothing', async () => {
  await openTrash([
    noteRecord({ id: 1, content: '{}', note_type: 'whiteboard' }),
    noteRecord({ id: 2, content: ' \n' }),
  ]);
  // The store is changed from outside React's events, so act makes sure the render is done before
  // the checks.
  act(() => useStore.getState().setSelectedTrashNoteId(1));
  expect(screen.getByRole('heading', { name: '未命名画布' })).toBeTruthy();
  expect(screen.getByText('这是一张画布，恢复后可以查看和编辑。')).toBeTruthy();
  act(() => useStore.getState().setSelectedTrashNoteId(2));
  // Waits, unlike the whiteboard's sentence, because the preview is loaded lazily.
  expect(await screen.findByText('（空笔记）')).toBeTruthy();
});
