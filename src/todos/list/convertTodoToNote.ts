import { format } from 'date-fns';
import { startOfText } from '../../../common/cutText';
import { isDateAlone } from '../../../common/dueDay';
import { escapeInline } from '../../../common/markdown/plainText';
import { asOneLine } from '../../../common/markdown/taskNames';
import type { TodoPriority, TodoRecord } from '../../../common/types/todos/todo';
import { createNoteApi } from '../../api/notes';
import { deleteTodo, fetchSubtasks, restoreTodo } from '../../api/todos';
import type { TextKey } from '../../i18n/messageKeys';
import { translate } from '../../i18n/translate';
import { settleRows } from '../../store/todos/ticks';
import { useStore } from '../../store/useStore';
import { debugLogger } from '../../utils/debugLogger';
import { getPriorityFromFlags } from '../shared/priorities';
import { readDate } from '../shared/shiftTodoDueDate';
import { LABEL_LENGTH } from '../timeline/actions/actionTexts';
import { ensureOk, offerUndo } from '../timeline/actions/outcomes';

/**
 * "normal" is the urgent but unimportant quadrant, not a neutral middle.
 */
const QUADRANT_NAMES: Readonly<Record<TodoPriority, TextKey>> = {
  urgent: 'todos.urgentAndImportant',
  important: 'todos.importantNotUrgent',
  normal: 'todos.urgentNotImportant',
  low: 'todos.neitherUrgentNorImportant',
};

/** The todo goes only once the note is stored. */
export async function convertTodoToNote(todo: TodoRecord): Promise<void> {
  const subtasks = todo.sync_id ? await fetchSubtasks(todo.sync_id) : [];
  const content = todoToNoteText(todo, subtasks);
  const note = await createNoteApi({ title: todo.content, content, note_type: 'markdown' });
  await deleteTodo(todo.id);
  settleRows();
  debugLogger.log('已转换为笔记:', note.id);
  // The note can't hold all of a todo, such as its reminder, and no screen shows deleted todos.
  offerUndo(`已转为笔记「${startOfText(todo.content, LABEL_LENGTH)}」`, async () => {
    await restoreTodo(todo.id);
    ensureOk(await useStore.getState().deleteNote(note.id), '删除笔记失败');
  });
}

/**
 * Parts without a value leave no line behind. The empty line before "---" matters: directly below
 * text, Markdown would read the dashes as the mark of a heading.
 */
function todoToNoteText(todo: TodoRecord, subtasks: readonly TodoRecord[]): string {
  const { content, description, tags } = todo;
  const due = dueText(todo);
  const lines = [
    `# ${escapeInline(asOneLine(content))}`,
    '',
    ...(description ? [description, ''] : []),
    '---',
    '原待办事项信息：',
    `- ${translate(QUADRANT_NAMES[getPriorityFromFlags(todo.is_important, todo.is_urgent)])}`,
    ...(due ? [`- 截止日期：${due}`] : []),
    ...(tags ? [`- 标签：${escapeInline(tags)}`] : []),
    // Without their parent they could be seen nowhere again.
    ...(subtasks.length > 0 ? ['', ...subtasks.map(toTaskLine)] : []),
  ];
  return `${lines.join('\n')}\n`;
}

/** A note is read on other days, too, when "today" would be wrong. */
function dueText({ due_date }: TodoRecord): string {
  const due = readDate(due_date);
  // A missing or unreadable date gives an empty text, and the caller then drops the whole line.
  if (!due_date || !due) return '';
  // "2026-03-15" becomes 2026年03月15日. A time is added only if the stored value has one, as 00:00
  // would otherwise look like a real deadline.
  return format(due, isDateAlone(due_date) ? 'yyyy年MM月dd日' : 'yyyy年MM月dd日 HH:mm');
}

function toTaskLine({ content, description, is_completed }: TodoRecord): string {
  const task = `- [${is_completed ? 'x' : ' '}] ${escapeInline(asOneLine(content))}`;
  // Indents each line that isn't empty by two spaces, which keeps the details inside the list
  // item: "a", an empty line and "b" become "  a", an empty line and "  b".
  const details = description?.trim().replace(/^(?=.)/gm, '  ');
  // A description of blanks alone is empty after trim and adds nothing.
  return details ? `${task}\n\n${details}\n` : task;
}
