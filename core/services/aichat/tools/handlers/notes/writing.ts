/*
 * Creates notes and changes them on behalf of the assistant, singly or in batches. An edit is
 * first checked in full, then written in a transaction, and only afterwards do links in other
 * notes follow a changed title. Title and tags take a common path that merges the proposed values
 * with what the user has changed in the meantime. A batch handles only these two labels, not
 * content.
 */
import { partTags } from '../../../../../../common/parseTags';
import type { ToolArguments } from '../../../../../../common/types/ai/conversation';
import { ASSISTANT, type NoteRecord } from '../../../../../../common/types/notes/note';
import type { NoteDAO } from '../../../../../dao/NoteDAO';
import type { NoteColumnChanges } from '../../../../../dao/notes/noteColumns';
import { findByGivenId, itemsOf, textIfGiven, textOf } from '../../../../../utils/givenValues';
import { joinNoteChanges } from '../../../../notes/joinNoteChanges';
import { validateNoteContentUpdate } from '../../../prompt/noteSummary';
import { resolveNoteContentEdit } from '../../resolveNoteContentEdit';
import type { Tool } from '../../types';

export const createNote: Tool = (args, { noteDAO }) => {
  const [title, content] = [textOf(args.title), textOf(args.content)];
  // Either of the two is enough to begin a note. Trimming serves the check alone, and the text is
  // stored as given.
  if (title.trim() === '' && content.trim() === '') return { error: '标题和内容不能为空' };
  const note = noteDAO.create({
    title,
    content,
    tags: textOf(partTags(args.tags)),
    category: textOf(args.category),
  });
  return { success: true, id: note.id, title: note.title };
};

/** Nothing is awaited between reading and writing: a save of the editor in between would be overwritten. */
export const editNote: Tool = async (args, { noteDAO, noteService }) => {
  const { id } = args;
  if (!id) return { error: '请提供笔记ID' };
  const note = findByGivenId(noteDAO, id);
  if (!note) return { error: noSuchNote(id) };

  const refuse = (error: string) => ({ success: false, error, note_type: note.note_type || 'markdown' });
  // Both checks come before the first write, so a refused content edit leaves title and tags alone
  // as well.
  const edit = resolveNoteContentEdit(note, args);
  if ('error' in edit) return refuse(edit.error);
  const fault = validateNoteContentUpdate(note, edit.content);
  if (fault) return refuse(fault);

  const title = textIfGiven(args.title);
  const labels = relabel(note, args);
  // Fields the call didn't give are undefined here and leave their columns as they are.
  noteDAO.inTransaction(() => {
    const category = textIfGiven(args.category);
    const changes = { ...labels, content: edit.content, category };
    noteDAO.updateFor(ASSISTANT.name, note.id, changes, { tasksOf: 'program' });
  });
  // If the title doesn't change, the old one is passed on both sides.
  await noteService?.renameLinks(note.title, labels.title ?? note.title);
  return { success: true, id, title: title || note.title };
};

/** Notes that can't be edited so are passed over. When the database refuses one, all stay as they were, for another try. */
export const editNotes: Tool = async (args, { noteDAO, noteService }) => {
  // The items run one after another without awaiting. A refused item returns a row and the rest go
  // on, but a thrown database error undoes them all.
  const edited = noteDAO.inTransaction(() => itemsOf(args.edits).map((item) => relabelNote(noteDAO, item)));
  if (edited.length === 0) return { error: '请提供要批量编辑的笔记列表' };
  // Starts only once the batch is stored. Refused items and those with an unchanged title have no
  // formerTitle and are skipped.
  for (const { formerTitle, title } of edited) {
    if (formerTitle && title) await noteService?.renameLinks(formerTitle, title);
  }
  // formerTitle was needed only for the links and isn't shown to the model.
  const results = edited.map(({ formerTitle: _, ...result }) => result);

  const total = results.length;
  const succeeded = results.filter(({ success }) => success).length;
  const failed = total - succeeded;
  const message = failed > 0 ? `已修改 ${succeeded} 篇笔记，${failed} 篇修改失败` : undefined;
  // One changed note is enough for success: with 1 of 4 changed, failed is 3 and the message says
  // so.
  return { success: succeeded > 0, total, succeeded, failed, results, message };
};

interface Relabelled {
  readonly id: unknown;
  readonly success: boolean;
  readonly error?: string;
  readonly title?: string;
  readonly formerTitle?: string;
}

function relabelNote(noteDAO: NoteDAO, item: ToolArguments): Relabelled {
  const { id } = item;
  if (!id) return { id: null, success: false, error: '缺少笔记ID' };
  const refuse = (error: string) => ({ id, success: false, error });
  const note = findByGivenId(noteDAO, id);
  if (!note) return refuse(noSuchNote(id));
  if (note.note_type === 'whiteboard') return refuse('画布笔记不支持批量编辑');
  const title = textIfGiven(item.title);
  // Only undefined counts as not given. An empty text passes, which is how tags are cleared.
  if (title === undefined && textIfGiven(item.tags) === undefined) return refuse('没有需要修改的字段');

  const labels = relabel(note, item);
  noteDAO.updateFor(ASSISTANT.name, note.id, labels);
  // The former title is set only when the merge really yields a new one, as no links need to
  // follow otherwise.
  return { id, success: true, title: title ?? note.title, formerTitle: labels.title && note.title };
}

/** With what the user has changed since the card was made, which names the title and the tags of that moment. */
function relabel(note: NoteRecord, { title, tags, note_title, note_tags }: ToolArguments): NoteColumnChanges {
  const toLabels = (name: unknown, list: unknown) => ({ title: textIfGiven(name), tags: textIfGiven(list) });
  // Compares the wish with the labels at proposal time and applies the difference to the present
  // note. If the tags were '工作,旧', the wish is '工作,读书' and the note now has '工作,急', the result is
  // '工作,急,读书'.
  return joinNoteChanges(note, toLabels(title, partTags(tags)), toLabels(note_title, note_tags));
}

export function noSuchNote(id: unknown): string {
  return `未找到ID为 ${textOf(id)} 的笔记`;
}
