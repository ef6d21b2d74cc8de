/*
 * Tests `NotePickerDialog` against a faked core that serves the notes and creates a whiteboard.
 * `open` prepares the store, renders the dialog and waits for its rows; the tests then search,
 * pick or create, and check what reaches `onSelect` and `onClose`.
 */
import { screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, expect, it, vi } from 'vitest';
import { noteRecord } from '../../../common/testRecords';
import { startFakeCore } from '../../api/fakeCore';
import { useStore } from '../../store/useStore';
import { renderInPage } from '../../theme/renderInPage';
import { NotePickerDialog, type NotePickerDialogProps } from './NotePickerDialog';

/**
 * The dates don't follow the order of the ids, so sorting by either gives different lists. Note 4
 * is a whiteboard, and note 6 can be found by its text alone.
 */
const notes = [
  noteRecord({ id: 1, title: 'Old plan', content: '', updated_at: '2026-01-01 00:00:00' }),
  noteRecord({ id: 2, title: 'New PLAN', content: '**text**', updated_at: '2026-02-01 00:00:00' }),
  noteRecord({ id: 3, title: 'This plan', updated_at: '2026-03-01 00:00:00' }),
  noteRecord({ id: 4, title: 'Drawn plan', note_type: 'whiteboard' }),
  noteRecord({ id: 5, title: 'Diary', content: '', updated_at: '2025-01-01 00:00:00' }),
  noteRecord({ id: 6, title: '', content: '**琥珀**色的灯', updated_at: '2024-01-01 00:00:00' }),
];

afterEach(() => vi.restoreAllMocks());

/** The list of the page holds none of the notes, as after a search that found nothing. */
async function open(props: Partial<NotePickerDialogProps>) {
  vi.spyOn(HTMLElement.prototype, 'clientHeight', 'get').mockReturnValue(300);
  useStore.setState({ notes: [], selectedNoteId: 3 });
  const pagination = { page: 1, limit: 100, total: notes.length, totalPages: 1 };
  const core = startFakeCore({
    'note:get-all': () => ({ success: true, data: { notes, pagination } }),
    'note:create': () => ({ success: true, data: noteRecord({ id: 9 }) }),
  });
  const host = { onSelect: vi.fn(), onClose: vi.fn() };
  renderInPage(<NotePickerDialog open {...host} {...props} />);
  // The notes arrive asynchronously; a test that typed or clicked earlier would meet an empty
  // list.
  await screen.findAllByRole('option');
  return { ...host, core };
}

it.each([
  ['{Enter}', 2],
  ['{ArrowUp}{Enter}', 2],
  ['{ArrowDown}{ArrowDown}{ArrowDown}{Enter}', 1],
])('offers all other notes, the newest first, and picks by %s', async (keys, id) => {
  // The id is given as a string, while the notes carry numbers.
  const { onSelect, onClose } = await open({ excludeId: '3' });
  // Neither the leading space nor the case may matter. Of the four titles with "plan", note 3 is
  // excluded and note 4 is a whiteboard, which leaves 2 and 1.
  await userEvent.type(screen.getByPlaceholderText('搜索标题…'), ' plan');
  expect(screen.getAllByRole('option').map((row) => row.textContent)).toEqual([
    'New PLANtext',
    'Old plan空笔记',
  ]);
  // The first row is active from the start. Up from there stays on note 2 instead of jumping to
  // the last row, and three steps down end on note 1.
  await userEvent.keyboard(keys);
  expect(onSelect.mock.calls).toEqual([[expect.objectContaining({ id })]]);
  expect(onClose).toHaveBeenCalledOnce();
});

it('finds a note without a title by its text', async () => {
  await open({});
  await userEvent.type(screen.getByPlaceholderText('搜索标题…'), '琥珀');
  expect(screen.getAllByRole('option').map((row) => row.textContent)).toEqual(['未命名琥珀色的灯']);
});

it('shows a failure, and tries again with the whiteboard that it has already made', async () => {
  const { onSelect, onClose, core } = await open({ whiteboards: true });
  // Only the first call fails, so the second click can succeed.
  onSelect.mockRejectedValueOnce(new Error('当前位置无法插入画布'));
  await userEvent.click(screen.getByRole('button', { name: '新建并嵌入' }));
  await screen.findByText('当前位置无法插入画布');
  expect(onClose).not.toHaveBeenCalled();

  await userEvent.click(screen.getByRole('button', { name: '新建并嵌入' }));
  // One creation after two clicks: the retry passes the same note, 9, to `onSelect` again.
  expect(core.asked('note:create')).toEqual([
    [expect.objectContaining({ title: '局部画布', note_type: 'whiteboard' })],
  ]);
  expect(onSelect.mock.calls.map(([note]) => note.id)).toEqual([9, 9]);
  expect(onClose).toHaveBeenCalledOnce();
  // The new whiteboard must not become the selected note of the page.
  expect(useStore.getState().selectedNoteId).toBe(3);
});

it('takes no second click while it fades', async () => {
  const { onSelect } = await open({});
  await userEvent.click(screen.getByText('Diary'));
  await userEvent.click(screen.getByText('插入'));
  // `onClose` is a mock here, so `open` stays true and the button can still be clicked; the dialog
  // itself has to ignore it.
  await userEvent.click(screen.getByText('插入'));
  expect(onSelect).toHaveBeenCalledOnce();
});
