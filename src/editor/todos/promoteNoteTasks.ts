import { hideSigns } from '../../../common/markdown/escapedCharacters';
import { splitLine } from '../../../common/markdown/splitLine';
import { type CreatedTodo, countUnlinkedTasks, linkTasksToTodos } from '../../../common/markdown/tasks';
import type { PageNote } from '../../../common/types/notes/note';
import { getNoteByIdApi } from '../../api/notes';
import { writeWithWayBack } from '../../markdown/history/textHistories';
import type { WYSIWYGEditorHandle } from '../../richtext/editor/editorFace';
import { saveQueue } from '../../store/saving/pageSaves';
import { notifyFailure, notifyInfo, notifySuccess } from '../../ui/notify/notify';
import { replaceMarkdownLinks } from '../../utils/previews/markdownLinks';
import { stripMarkdownToPreviewText } from '../../utils/previews/previewText';
import type { NoteEditing } from '../note/NoteEditing';
import { createTodoOfTask } from './taskTodos';

type RichText = Pick<WYSIWYGEditorHandle, 'countPromotableTasks' | 'promoteAllTasks'>;

/** A second run would make every todo twice. */
const running = new Set<PageNote['id']>();

/** Makes a linked todo of every open task of the shown note. Without a rich-text editor it works on the source. */
export async function promoteNoteTasks(
  editing: NoteEditing,
  note: PageNote,
  richText: RichText | null,
): Promise<void> {
  if (running.has(note.id)) return;
  const open = richText?.countPromotableTasks() ?? countUnlinkedTasks(editing.store.getState().content);
  if (open === 0) return notifyInfo('这篇笔记里没有可以加入待办的任务');
  running.add(note.id);
  try {
    const count = await (richText ? richText.promoteAllTasks() : promoteInSource(editing, note));
    if (count > 0) notifySuccess(`已把 ${count} 条任务加入待办，勾选和改名会两边同步`);
  } catch (error) {
    notifyFailure(error, '加入待办失败');
  } finally {
    running.delete(note.id);
  }
}

/** While the todos are made the user may write on, or leave the note. So the links go into the text as it is then. */
async function promoteInSource(editing: NoteEditing, note: PageNote): Promise<number> {
  const made = new Map<string, CreatedTodo[]>();
  const make = async (text: string) => {
    const todo = await createTodoOfTask(text, note);
    made.set(text, [...(made.get(text) ?? []), todo]);
    return todo;
  };
  await linkTasksToTodos(editing.store.getState().content, make, readTask);
  const link = (content: string) =>
    linkTasksToTodos(content, async (text) => made.get(text)?.shift(), readTask);

  const shown = editing.store.getState();
  if (shown.noteId === note.id) {
    const { markdown, created } = await link(shown.content);
    if (created > 0) editing.editNote(note.id, { content: markdown });
    return created;
  }
  return saveQueue.run(async () => {
    const { content } = await getNoteByIdApi(note.id);
    const { markdown, created } = await link(content);
    if (created > 0) await writeWithWayBack(editing.notes, note.id, { from: content, to: markdown });
    return created;
  });
}

/** A todo is named without marks, as in the rich-text editor, and with the address of a link behind its words. */
function readTask(markdown: string) {
  const embeds: string[] = [];
  const words = replaceMarkdownLinks(markdown, '![', (label, url) => {
    embeds.push(`![${label}](<${url}>)`);
    return '';
  });
  const withAddresses = replaceMarkdownLinks(words, '[', (label, url) => `${label} (${hideSigns(url)})`);
  // Formulas and links to notes stay, as in the rich-text editor.
  const kept = splitLine(withAddresses).map(({ kind, text, source }) => {
    if (kind === 'formula') return hideSigns(`$${text}$`);
    return source.startsWith('[[') ? hideSigns(source) : source;
  });
  // Behind the mark of a heading, a number that begins the text is none of a list.
  const name = stripMarkdownToPreviewText(`# ${kept.join('')}`) || stripMarkdownToPreviewText(markdown);
  return { name: name || markdown, embeds };
}
