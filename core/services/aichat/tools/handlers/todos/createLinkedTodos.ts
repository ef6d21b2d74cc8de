import type { ToolArguments } from '../../../../../../common/types/ai/conversation';
import { ASSISTANT, type NoteRecord } from '../../../../../../common/types/notes/note';
import type { TodoRecord } from '../../../../../../common/types/todos/todo';
import type { NoteDAO } from '../../../../../dao/NoteDAO';
import type { TodoDAO } from '../../../../../dao/TodoDAO';
import { findByGivenId, itemsOf, textOf } from '../../../../../utils/givenValues';
import { isEnabledSetting } from '../../../../../utils/isEnabledSetting';
import { beginSchedule } from '../../../../todos/schedule';
import type { ToolServices } from '../../types';
import { buildTodoCreateData, type TodoCreateData } from './todoColumns';

/** A todo that has been read and checked, and not yet stored. */
interface PlannedTodo {
  readonly item: ToolArguments;
  readonly columns: TodoCreateData;
  readonly subtasks: readonly TodoCreateData[];
}

/**
 * Stores the todos of one call, or none of them: a card that has failed is tried again, and would store the first ones
 * twice. Those from a source note link back to it, which is what makes them appear in the note's todo list.
 */
export function createLinkedTodos(
  args: ToolArguments,
  items: readonly ToolArguments[],
  { noteDAO, todoDAO }: Pick<ToolServices, 'noteDAO' | 'todoDAO'>,
) {
  const source = findSource(args, noteDAO);
  // Blank items are dropped and not refused, so the result can be shorter than `items`. An
  // unreadable due date throws here, before the transaction has begun.
  const planned = items
    .filter((item) => textOf(item.content).trim() !== '')
    .map((item) => planTodo(item, source));

  return todoDAO.inTransaction(() => {
    const created = planned.map((todo) => createTodoWithSubtasks(todoDAO, todo));
    if (source && isEnabledSetting(args.embed_in_note) && created.length > 0) embedTodoList(noteDAO, source);
    return created;
  });
}

/** The note that the todos of a call come from. Throws where it can't be what the call says. */
export function findSource(
  { source_note_id: id, embed_in_note }: ToolArguments,
  noteDAO: NoteDAO,
): NoteRecord | null {
  const embeds = isEnabledSetting(embed_in_note);
  if (!id) {
    if (embeds) throw new Error('插入待办清单需要指定 source_note_id');
    return null;
  }
  // The sync id is tried first, then the value as any other given id.
  const note = noteDAO.findBySyncId(textOf(id)) ?? findByGivenId(noteDAO, id);
  if (!note) throw new Error('来源笔记不存在或已删除');
  // A note without a type counts as markdown. Other types are fine as a source, as long as nothing
  // has to be put into them.
  if (embeds && (note.note_type || 'markdown') !== 'markdown') throw new Error('待办清单只能插入文本笔记');
  return note;
}

function planTodo(item: ToolArguments, source: NoteRecord | null): PlannedTodo {
  const read = (described: ToolArguments): TodoCreateData => {
    const columns = buildTodoCreateData(described);
    if (!source) return columns;
    // Without a description the link stands alone, with no blank lines before it.
    return { ...columns, description: [columns.description, linkTo(source)].filter(Boolean).join('\n\n') };
  };
  const subtasks = itemsOf(item.subtasks).filter((subtask) => subtask.content);
  return { item, columns: read(item), subtasks: subtasks.map(read) };
}

export function findParent({ parent_id: id }: ToolArguments, todoDAO: TodoDAO): TodoRecord | null {
  const parent = findByGivenId(todoDAO, id);
  if (id !== undefined && !parent) throw new Error(`未找到ID为 ${textOf(id)} 的父待办`);
  return parent;
}

function createTodoWithSubtasks(todoDAO: TodoDAO, { item, columns, subtasks }: PlannedTodo) {
  const parent = findParent(item, todoDAO);
  // Rows name their parent by its sync id, whatever id the model gave. The subtasks need the sync
  // id that this call returns, so they come second.
  const todo = todoDAO.create(beginSchedule({ ...columns, parent_todo_id: parent?.sync_id ?? null }));
  const children = subtasks.map((subtask) => todoDAO.create({ ...subtask, parent_todo_id: todo.sync_id }));
  return {
    id: todo.id,
    sync_id: todo.sync_id,
    content: todo.content,
    repeat_type: todo.repeat_type,
    repeat_interval: todo.repeat_interval,
    repeat_days: todo.repeat_days,
    subtasks: children.map(({ id, content, is_completed }) => ({ id, content, is_completed })),
  };
}

function linkTo(note: NoteRecord): string {
  // Brackets, backslashes and line breaks could break the Markdown link: the title "会议[1]" becomes
  // "会议 1 ".
  const title = (note.title || '来源笔记').replace(/[\\[\]\r\n]/g, ' ');
  return `[${title}](app://note/${encodeURIComponent(note.sync_id || note.id)})`;
}

function embedTodoList(noteDAO: NoteDAO, note: NoteRecord): void {
  const reference = `app://todo-list/${encodeURIComponent(`note/${note.sync_id || note.id}`)}`;
  // This finds an earlier list only while the address is built in exactly the same way, with the
  // slash encoded as %2F. Otherwise the note would get a second one.
  if (note.content.includes(reference)) return;
  const content = `${note.content}\n\n[待办清单](${reference})\n\n`;
  if (!noteDAO.updateFor(ASSISTANT.name, note.id, { content }).note) throw new Error('保存笔记失败');
}
