import { startOfText } from '../../../../common/cutText';
import { getNoteByIdApi } from '../../../api/notes';
import { createTodo, deleteTodo } from '../../../api/todos';
import { writeWithWayBack } from '../../../markdown/history/textHistories';
import { toPageNote } from '../../../store/main/notes/noteList';
import { saveBeforeDeleting, saveQueue } from '../../../store/saving/pageSaves';
import { isRefused, NOTE_GONE } from '../../../store/saving/saveOutcome';
import { UnsavedText } from '../../../store/saving/UnsavedText';
import { useStore } from '../../../store/useStore';
import { confirmAction, notifyError } from '../../../ui/notify/notify';
import { joinTags } from '../../../utils/notes/tags';
import { noteToTimelineItem } from '../model/buildTimelineItems';
import { ownNoteTitle } from '../model/noteDisplayText';
import { replaceText, splitMediaLines } from '../model/noteMedia';
import { hasMedia, type NoteItem, type TimelineItem } from '../model/timelineItem';
import { LABEL_LENGTH, mergeNoteTitle, mergeSectionsMarkdown, shortLabel, todoTextsOf } from './actionTexts';
import { attempt, ensureOk, offerUndo } from './outcomes';

const notes = () => useStore.getState();

export async function deleteNoteItem(item: NoteItem): Promise<void> {
  await attempt('删除失败', async () => {
    ensureOk(await notes().deleteNote(item.rawId), '删除失败');
    offerUndo(`已删除「${shortLabel(item)}」，可在回收站找回`, async () =>
      ensureOk(await notes().restoreNote(item.rawId), '恢复失败'),
    );
  });
}

export interface TextEdit {
  /** What the user was given to edit. */
  readonly shown: string;
  readonly text: string;
  /** It could not be saved when it was written. */
  readonly isLate?: boolean;
}

/**
 * Puts the text in the place of the note's own, between its media lines. Answers whether nothing is left to store. One that is
 * late goes into the note's history when the note has changed since, and one whose note is gone becomes a note of its own.
 */
export async function saveNoteText(
  item: NoteItem,
  { shown, text, isLate = false }: TextEdit,
): Promise<boolean> {
  if (text === shown) return true;
  const id = item.rawId;
  const save = async () => {
    const stored = (await getNoteByIdApi(id)).content;
    const { text: replaced } = splitMediaLines(stored);
    const content = replaceText(stored, text);
    if (content === '') notifyError('内容不能为空；想删掉这条记录可以用右键菜单里的「删除」');
    else if (content !== stored) {
      const known = replaced === shown ? stored : replaceText(stored, shown);
      await writeWithWayBack(notes(), id, { from: stored, to: content, known });
      // What another text replaces unseen becomes a version.
      if (isLate && replaced !== shown)
        ensureOk(await notes().updateNote(id, { content: stored, base: [] }), '保存失败');
    }
    return true;
  };
  const leaveIfGone = (error: unknown) => {
    if (!isRefused(error)) throw error; // The text stays in its box, or is given up.
    leaveDraft(item, text);
    notifyError(NOTE_GONE);
    return true;
  };
  const isDone = await attempt('保存失败', () => saveQueue.run(() => save().catch(leaveIfGone)));
  return isDone === true;
}

/** What the note will hold when this is saved. */
export function withText({ raw }: NoteItem, text: string): string {
  return replaceText(raw.content, text);
}

/** Nobody answers for it any more, so the next start makes a note of it. */
function leaveDraft(item: NoteItem, text: string): void {
  const content = withText(item, text);
  new UnsavedText({ noteId: item.rawId, buildUpdates: () => ({ content }) }).keep();
}

export function canConvertToTodo(item: TimelineItem): item is NoteItem {
  return item.type === 'note' && !hasMedia(item) && (item.title || item.body) !== '';
}

/** The todo is there before the note goes, so the words are never nowhere. */
export async function convertToTodo(shown: TimelineItem, refresh: () => Promise<void>): Promise<void> {
  if (!canConvertToTodo(shown)) return;
  const todo = await attempt('转为待办失败', async () => {
    const [item = shown] = await readSaved([shown]);
    return createTodo({ ...todoTextsOf(item.title, item.raw.content), tags: joinTags(item.tags) });
  });
  if (!todo) return;
  const deleted = await attempt('已建好待办，但原记录没删掉', async () =>
    ensureOk(await notes().deleteNote(shown.rawId), '原记录删除失败'),
  );
  await refresh();
  if (!deleted) return;
  offerUndo(`已转为待办「${startOfText(todo.content, LABEL_LENGTH)}」`, async () => {
    ensureOk(await notes().restoreNote(shown.rawId), '恢复原记录失败');
    await deleteTodo(todo.id);
    await refresh();
  });
}

export function mergeableCount(items: readonly TimelineItem[]): number {
  return items.filter(isMergeable).length;
}

/** Makes one note of those among the items, with a section for each. Only then do they go to the trash. It asks before. */
export async function mergeDay(items: readonly TimelineItem[]): Promise<void> {
  const originals = items.filter(isMergeable).sort((a, b) => a.time - b.time);
  const [earliest, second] = originals;
  if (!earliest || !second || !(await askToMerge(originals.length))) return;
  const merged = await attempt('合并失败', async () => {
    const saved = await readSaved(originals);
    const answer = await notes().createNote({
      title: mergeNoteTitle(earliest.time),
      content: mergeSectionsMarkdown(
        saved.map(({ time, raw }) => ({ time, title: ownNoteTitle(raw), content: raw.content })),
      ),
      tags: [...new Set(saved.flatMap((item) => item.tags))],
      selectAfterCreate: false,
    });
    return ensureOk(answer, '新建笔记失败').data;
  });
  if (!merged) return;

  const trashedIds: number[] = [];
  for (const { rawId } of originals) if ((await notes().deleteNote(rawId)).success) trashedIds.push(rawId);
  const left = originals.length - trashedIds.length;
  const undo = async () => {
    for (const id of trashedIds) ensureOk(await notes().restoreNote(id), '恢复原记录失败');
    ensureOk(await notes().deleteNote(merged.id), '删除合并笔记失败');
  };
  // One notice shows at a time, and the good news must not cover the bad.
  if (left > 0) offerUndo(`已合并，但有 ${left} 条原记录没能移到回收站`, undo, 'error');
  else offerUndo(`已把 ${originals.length} 条记录合并成「${merged.title || '新笔记'}」`, undo);
}

/** Days also show the older notes that were changed on them. */
function askToMerge(count: number): Promise<boolean> {
  return confirmAction({
    title: '合并记录',
    message: `这天写过或改过的 ${count} 篇笔记会合并成一篇新笔记，原来的移到回收站。`,
    confirmText: '合并',
    danger: 'mild',
  });
}

function isMergeable(item: TimelineItem): boolean {
  return item.type === 'note';
}

/** The notes with all that was typed in them, which the feed may not show yet. */
async function readSaved(items: readonly TimelineItem[]): Promise<readonly NoteItem[]> {
  await saveBeforeDeleting();
  const records = await Promise.all(items.map(({ rawId }) => getNoteByIdApi(rawId)));
  return records.map(toPageNote).map(noteToTimelineItem);
}
