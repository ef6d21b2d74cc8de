import type { TodoColumns, TodoRecord, TodoTexts } from '../../../common/types/todos/todo';
import { joinFields } from '../../utils/joining/joinFields';
import { joinTexts } from '../../utils/joining/joinTexts';
import { joinNames, joinTitles } from '../../utils/joining/joinWords';

/** How two changes of a todo's texts are joined. */
export const TEXT_JOINS = { content: joinTitles, description: joinTexts, tags: joinNames } as const;
export const TEXT_NAMES = Object.keys(TEXT_JOINS) as readonly (keyof TodoTexts)[];

/** The changes with what others have written in the same fields since their writer read these. */
export function keepOthersTexts(
  columns: TodoColumns,
  base: Partial<TodoTexts>,
  stored: TodoRecord,
): TodoColumns {
  const isRead = (name: keyof TodoTexts) => base[name] !== undefined && columns[name] !== undefined;
  const names = TEXT_NAMES.filter(isRead);
  const pick = (texts: Partial<TodoTexts>) =>
    Object.fromEntries(names.map((name) => [name, texts[name] ?? ''])) as Partial<TodoTexts>;
  const states = { base: pick(base), earlier: pick(stored), later: pick(columns) };
  return { ...columns, ...joinFields(states, TEXT_JOINS) };
}
