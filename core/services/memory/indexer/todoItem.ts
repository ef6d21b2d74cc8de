import { endOfDay, format, isValid, parseISO } from 'date-fns';
import { isDateAlone } from '../../../../common/dueDay';
import type { TodoRecord } from '../../../../common/types/todos/todo';
import { hashOf, type IndexItem, parseDbTime } from './IndexItem';
import { toPlainText } from './plainText';

/**
 * Counted after trimming: "写季度报告" has exactly five characters and is kept.
 */
const MIN_CONTENT_LENGTH = 5;

export function todoItem(todo: TodoRecord): IndexItem {
  const { content, description, is_completed, is_important, is_urgent, due_date, completed_at } = todo;
  return {
    kind: 'todo',
    id: todo.id,
    createdAt: todo.created_at,
    updatedAt: todo.updated_at,
    hash: hashOf([content, description, is_completed, is_important, is_urgent, due_date, completed_at]),
    words: [content, description],
    metadata: { is_completed, is_important, is_urgent, completed_on_time: wasOnTime(todo) },
    isTrivial: (content ?? '').trim().length < MIN_CONTENT_LENGTH,
    toText: () => todoToMemoryText(todo),
  };
}

function todoToMemoryText(todo: TodoRecord): string {
  // Both flags give "紧急重要". With neither the text is empty and its line falls away.
  const priority = `${todo.is_urgent ? '紧急' : ''}${todo.is_important ? '重要' : ''}`;
  // An empty text parses to an invalid date instead of throwing. It must be tested before format,
  // which throws on one.
  const due = parseISO(todo.due_date ?? '');
  const onTime = wasOnTime(todo);
  const verdict = onTime === null ? '' : ` (${onTime ? '按时完成' : '逾期完成'})`;
  const lines = [
    `待办任务: ${todo.content}`,
    todo.description && `描述: ${toPlainText(todo.description)}`,
    priority && `优先级: ${priority}`,
    isValid(due) &&
      `截止于 ${format(due, isDateAlone(todo.due_date ?? '') ? 'yyyy/MM/dd' : 'yyyy/MM/dd HH:mm')}`,
    `状态: ${todo.is_completed ? '已完成' : '待处理'}${verdict}`,
  ];
  return lines.filter(Boolean).join('\n');
}

/** What is due on a whole day has until that day ends, on the user's own clock. */
function wasOnTime({ is_completed, due_date, completed_at }: TodoRecord): boolean | null {
  if (!is_completed || !due_date) return null;
  const due = parseISO(due_date);
  if (!isValid(due)) return null;
  // Due on 2025-03-07, it may be done until 23:59:59.999 that day; 00:00 on the 8th is late. A due
  // date with a time is compared as it is.
  return parseDbTime(completed_at) <= (isDateAlone(due_date) ? endOfDay(due) : due).getTime();
}
