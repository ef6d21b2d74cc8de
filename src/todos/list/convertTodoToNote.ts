import type { TodoPriority, TodoRecord } from '../../../common/types/todos/todo';
import { createNoteApi } from '../../api/notes';
import { deleteTodo, fetchSubtasks } from '../../api/todos';
import type { TextKey } from '../../i18n/messageKeys';
import { translate } from '../../i18n/translate';
import { debugLogger } from '../../utils/debugLogger';
import { getPriorityFromFlags } from '../shared/priorities';
import { todoRowDueLabel } from './todoRows';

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
  debugLogger.log('已转换为笔记:', note.id);
}

function todoToNoteText(todo: TodoRecord, subtasks: readonly TodoRecord[]): string {
  const { content, description, due_date, tags } = todo;
  const lines = [
    `# ${content}`,
    '',
    ...(description ? [description, ''] : []),
    '---',
    '原待办事项信息：',
    `- ${translate(QUADRANT_NAMES[getPriorityFromFlags(todo.is_important, todo.is_urgent)])}`,
    ...(due_date ? [`- 截止日期：${todoRowDueLabel(todo)}`] : []),
    ...(tags ? [`- 标签：${tags}`] : []),
    // Without their parent they could be seen nowhere again.
    ...(subtasks.length > 0 ? ['', ...subtasks.map(toTaskLine)] : []),
  ];
  return `${lines.join('\n')}\n`;
}

function toTaskLine({ content, is_completed }: TodoRecord): string {
  return `- [${is_completed ? 'x' : ' '}] ${content.replace(/[\r\n]+/g, ' ')}`;
}
