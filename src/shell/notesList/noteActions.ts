import { startOfText } from '../../../common/cutText';
import { unlinkTasks } from '../../../common/markdown/tasks';
import type { PageNote } from '../../../common/types/notes/note';
import { getNoteByIdApi } from '../../api/notes';
import { createTodo } from '../../api/todos';
import { writeOnIn } from '../../editor/note/writingPlace';
import { translate } from '../../i18n/translate';
import { withOwnFiles } from '../../markdown/paste/ownFiles';
import { followUser } from '../../store/followUser';
import { toPageNote } from '../../store/main/notes/noteList';
import { pickNextNoteId } from '../../store/main/notes/pickNextNoteId';
import { saveBeforeDeleting } from '../../store/saving/pageSaves';
import { flushEditorSaves } from '../../store/saving/saveBarrier';
import { useStore } from '../../store/useStore';
import { notifyError, notifySuccess, notifyWithAction, reportResult } from '../../ui/notify/notify';
import { appLinkMarkdown } from '../../utils/links/itemLinks';
import { hasMeaningfulTitle } from '../../utils/notes/noteTitles';
import { joinTags } from '../../utils/notes/tags';
import { replaceMarkdownBlocks } from '../../utils/previews/markdownBlocks';
import { isMediaOnlyPreview, stripMarkdownToPreviewText } from '../../utils/previews/previewText';
import { requestOpenTodo } from '../../utils/todos/todoEvents';

const MAX_TODO_TEXT = 200;
const MAX_TOAST_TEXT = 16;

export async function togglePin(note: PageNote): Promise<void> {
  const answer = await useStore.getState().togglePinNote(note.id);
  // `note` is the record from before the switch: one that was pinned has now been unpinned.
  reportResult(answer, note.is_pinned ? '取消置顶' : '置顶');
}

/** `shownNotes` are those that the list shows: the editor goes on with one of them. */
export async function moveToTrash(note: PageNote, shownNotes: readonly PageNote[]): Promise<void> {
  await saveBeforeDeleting();
  // Read only after the wait, as the selection may have changed during it.
  const { selectedNoteId, deleteNote } = useStore.getState();
  const nextNoteId = pickNextNoteId(shownNotes, selectedNoteId, [note.id]);
  reportResult(await deleteNote(note.id, { nextNoteId }), '删除笔记');
}

/** Answers whether there is a copy. */
export async function duplicate({ id }: PageNote): Promise<boolean> {
  // Starts before the first wait, so that whatever the user does while the copy is being made
  // counts. If they have moved on, the copy is still made and reported, but not opened.
  const hasGoneOn = followUser();
  try {
    // The list's record is as old as its menu.
    await flushEditorSaves();
    const copyId = await createCopy(toPageNote(await getNoteByIdApi(id)));
    if (!hasGoneOn()) {
      writeOnIn(copyId);
      useStore.getState().setSelectedNoteId(copyId);
    }
  } catch (error) {
    console.error('复制笔记失败:', error);
    notifyError(translate('notes.duplicateFailed'));
    return false;
  }
  notifySuccess(translate('notes.duplicateSuccess'));
  return true;
}

/**
 * Leaves the selection alone, because `duplicate` decides whether to open the copy. A note without
 * a meaningful title gets a copy with an empty one, not a suffix alone. The content of a
 * whiteboard is passed on as it is, since the Markdown steps don't apply to it.
 */
async function createCopy(note: PageNote): Promise<PageNote['id']> {
  const answer = await useStore.getState().createNote({
    title: hasMeaningfulTitle(note) ? `${note.title} ${translate('notes.copySuffix')}` : '',
    content:
      note.note_type === 'whiteboard' ? note.content : await withOwnFiles(unlinkTasks(note.content || '')),
    tags: joinTags(note.tags),
    note_type: note.note_type || 'markdown',
    category: note.category || '',
    selectAfterCreate: false,
  });
  // Takes a refusal to the same `catch` in `duplicate` as a failed request.
  if (!answer.success) throw new Error(answer.error);
  return answer.data.id;
}

export async function createLinkedTodo(note: PageNote): Promise<void> {
  const content = nameTodo(note);
  try {
    const todo = await createTodo({ content, description: appLinkMarkdown('note', note) });
    notifyWithAction(`已新建待办「${startOfText(content, MAX_TOAST_TEXT)}」，关联到这篇笔记`, {
      label: '查看',
      onClick: () => requestOpenTodo(todo),
    });
  } catch (error) {
    console.error('新建关联待办失败:', error);
    notifyError('新建关联待办失败');
  }
}

/** The title of the note, or the first line in it. */
function nameTodo({ title, content, note_type }: PageNote): string {
  const named = title?.trim();
  // The default title says nothing about the note, so it counts as none.
  if (named && named !== '无标题') return startOfText(named, MAX_TODO_TEXT);
  // A whiteboard holds drawing data and no lines to read, so it ends at the fallback name.
  const lines = note_type === 'whiteboard' ? [] : replaceMarkdownBlocks(content ?? '').split('\n');
  // Lines that strip to nothing, show only media or merely stand for a code or formula block are
  // skipped: a code block, a formula and then "周报" give "周报".
  const firstLine = lines
    .map(stripMarkdownToPreviewText)
    .find((line) => line && !isMediaOnlyPreview(line) && !/^【(?:代码|公式)】$/.test(line));
  return startOfText(firstLine ?? '未命名待办', MAX_TODO_TEXT);
}
