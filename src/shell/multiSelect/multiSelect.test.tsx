/*
 * Tests the selection bar, the export and the tag dialog through what the user sees and clicks.
 * The export runs against a fake core that records what it was asked, so the tests can check the
 * order and content of the calls. The tag dialog gets its tags from a plain function, and its
 * warning reads the notes from the real store.
 */
import { screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { noteRecord } from '../../../common/testRecords';
import type { NoteDocumentAnswer } from '../../../common/types/notes/noteDocument';
import type { TagRecord } from '../../../common/types/notes/tag';
import { startFakeCore } from '../../api/fakeCore';
import { toPageNote } from '../../store/main/notes/noteList';
import { registerEditorFlush } from '../../store/saving/saveBarrier';
import { useStore } from '../../store/useStore';
import { renderInPage } from '../../theme/renderInPage';
import { ErrorProvider } from '../../ui/notify/ErrorProvider';
import { BatchTagDialog } from './BatchTagDialog';
import { ListSelectionBar } from './ListSelectionBar';

const user = userEvent.setup();
/**
 * A string has to match the whole name, so 全选 does not find the button 取消全选. The lookup also
 * throws if there is no such button or more than one.
 */
const button = (name: string | RegExp) => screen.getByRole<HTMLButtonElement>('button', { name });

describe('the bar', () => {
  const noActions = { onSelectAll: vi.fn(), onSelectNone: vi.fn(), onClose: vi.fn() };

  // The first row is the special case: 0 equals 0, yet the bar must not offer to clear a selection
  // that is empty.
  it.each([
    [0, 0, '全选'],
    [2, 5, '全选'],
    [5, 5, '取消全选'],
  ])('offers with %i of %i selected: %s', (selectedCount, totalCount, toggle) => {
    renderInPage(
      <ListSelectionBar visible {...noActions} {...{ selectedCount, totalCount }} itemType="笔记" />,
    );
    expect(button(toggle)).toBeTruthy();
    expect(screen.getByText(`已选择 ${selectedCount} 个笔记`)).toBeTruthy();
  });

  // The empty exportNoteIds matters here: the export button must be shown and disabled, not left
  // out.
  it('can do nothing with an empty selection', () => {
    const onClick = vi.fn();
    renderInPage(
      <ListSelectionBar
        visible
        {...noActions}
        totalCount={3}
        onDelete={onClick}
        onSetTags={onClick}
        exportNoteIds={[]}
        customActions={[{ key: 'done', label: '设为完成', icon: null, onClick }]}
      />,
    );
    for (const name of ['删除', '设置标签', '导出 ZIP', '设为完成']) expect(button(name).disabled).toBe(true);
  });
});

describe('the export', () => {
  const note = noteRecord({ id: 1, title: 'Plan', content: '# Plan' });

  // Only note 1 exists in the fake core; any other id fails to be read. The answer of the export
  // itself is up to the test.
  function exportNotes(ids: readonly number[], answer: NoteDocumentAnswer) {
    const core = startFakeCore({
      'note:get-by-id': (id) =>
        id === 1 ? { success: true, data: note } : { success: false, error: '笔记不存在' },
      'note:export-document': () => answer,
    });
    renderInPage(
      <ErrorProvider>
        <ListSelectionBar
          visible
          exportNoteIds={ids}
          onSelectAll={vi.fn()}
          onSelectNone={vi.fn()}
          onClose={vi.fn()}
        />
      </ErrorProvider>,
    );
    return core;
  }

  it('saves what is typed first, and then writes whole notes', async () => {
    const core = exportNotes([1], { success: true, filePath: '/home/me/notes.zip' });
    // Runs while the edits are being saved, and checks that no note has been asked for by then.
    const stop = registerEditorFlush(() => expect(core.asked('note:get-by-id')).toEqual([]));
    await user.click(button('导出 ZIP'));
    expect(await screen.findByText('已导出 1 篇笔记到 /home/me/notes.zip')).toBeTruthy();
    // The document is the whole record with its content, although the bar was only given an id.
    expect(core.asked('note:export-document')).toEqual([
      [{ format: 'batch', title: '笔记导出-1篇', documents: [note] }],
    ]);
    stop();
  });

  // The first row fails while reading note 2, so the successful answer of the export is never
  // used. In the second the export fails with its own message; in the third it gives none, and a
  // general one must appear.
  it.each<[string, readonly number[], NoteDocumentAnswer]>([
    ['笔记不存在', [1, 2], { success: true, filePath: '' }],
    ['磁盘已满', [1], { success: false, error: '磁盘已满' }],
    ['导出失败', [1], { success: false }],
  ])('tells that it failed: %s', async (message, ids, answer) => {
    exportNotes(ids, answer);
    await user.click(button('导出 ZIP'));
    expect((await screen.findByRole('alert')).textContent).toContain(message);
    // The failed export must also have ended, so that the user can try again.
    expect(button('导出 ZIP').disabled).toBe(false);
  });

  it('is silent when the user chooses no file', async () => {
    exportNotes([1], { success: false, canceled: true });
    await user.click(button('导出 ZIP'));
    // The enabled button shows that the work is over; before that, a missing alert would prove
    // nothing.
    await waitFor(() => expect(button('导出 ZIP').disabled).toBe(false));
    expect(screen.queryByRole('alert')).toBeNull();
  });
});

describe('the tag dialog', () => {
  const onConfirm = vi.fn();
  const onClose = vi.fn();
  // The index serves as id and gives the usage count, hence the names Work (1) and 工作 (2) on the
  // chips.
  const tags = ['Work', '工作', '旅行'].map(
    (name, id): TagRecord => ({ id, name, color: '', usage_count: id + 1, created_at: '', updated_at: '' }),
  );
  // The tests share both mocks, so earlier calls must be cleared before calls are counted.
  beforeEach(() => {
    vi.clearAllMocks();
    renderInPage(
      <BatchTagDialog open noteIds={[4, 5]} getAllTags={async () => tags} {...{ onConfirm, onClose }} />,
    );
  });

  it('answers the chosen tags in the order in which they were chosen', async () => {
    // The spaces around the tags and the comma must not end up in the answer.
    await user.type(screen.getByRole('textbox', { name: '添加新标签' }), ' 灵感, 周末 {Enter}');
    await user.type(screen.getByRole('textbox', { name: '搜索标签' }), 'wo');
    expect(screen.getByText('可选标签 (1)')).toBeTruthy();
    await user.click(button('Work (1)'));
    await user.click(screen.getByRole('checkbox'));
    // Two tags from the field and one from the list make three.
    await user.click(button('确认设置 (3 个标签)'));
    expect(onConfirm).toHaveBeenCalledWith({
      tags: ['灵感', '周末', 'Work'],
      replaceMode: true,
      noteIds: [4, 5],
    });
    expect(onClose).toHaveBeenCalledOnce();
  });

  it('says which notes lose what before tags are replaced', async () => {
    // Note 6 is in the store but not in the selection, so it must not be counted. Each note has
    // Work and a tag named after its own id.
    const tagged = [4, 5, 6].map((id) => toPageNote(noteRecord({ id, tags: `Work,${id}` })));
    useStore.setState({ notes: tagged });
    // Work is now among the new tags and is kept, so notes 4 and 5 each lose only the tag with
    // their id.
    await user.click(await screen.findByRole('button', { name: 'Work (1)' }));
    // As long as tags are added and not replaced, nothing is lost and no warning shows.
    expect(screen.queryByRole('status')).toBeNull();
    await user.click(screen.getByRole('checkbox'));
    expect(screen.getByRole('status').textContent).toMatch(/^2 个笔记会失去标签：4 \(1\)、5 \(1\)。/);
  });

  it('takes no Enter that belongs to the input method, and no tag twice', async () => {
    const field = screen.getByRole<HTMLInputElement>('textbox', { name: '添加新标签' });
    await user.click(await screen.findByRole('button', { name: '工作 (2)' }));
    await user.type(field, '工作{Enter}');
    // The text stays because nothing was added. Had the tag been passed on, the toggle would have
    // removed it from the chosen ones.
    expect(field.value).toBe('工作');
    await user.clear(field);
    await user.type(field, 'lü');
    // Sent by hand to set isComposing. It has to bubble, because React listens at the root and not
    // at the field.
    field.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', isComposing: true, bubbles: true }));
    expect(screen.getByText('已选择的标签 (1)')).toBeTruthy();
  });
});
