import type { TodoTexts } from '../../../../common/types/todos/todo';
import { joinFields } from '../../../utils/joining/joinFields';
import { TEXT_JOINS, TEXT_NAMES } from '../../todos/mergeTexts';
import { findCommonText } from '../commonText';
import { type ListedTodo, type TodoItem, withoutRowId } from '../records';
import { inOrder, settle } from './joinTodos';

/**
 * The server's todo where nobody knows what it and this device's one grew out of. Of its fields the later ones count, but a
 * todo has no history: the words of both stay.
 */
export function keepTodoWords(own: TodoItem | undefined, listed: ListedTodo): ListedTodo {
  if (!own || own.is_deleted || listed.is_deleted === 1) return listed;
  const there = settle(listed);
  const [earlier, later] = inOrder(own, there);
  const findCommon = (name: 'content' | 'description') => findCommonText('markdown', own[name], there[name]);
  const base: TodoTexts = {
    content: findCommon('content'),
    description: findCommon('description'),
    tags: '',
  };
  const texts = joinFields({ base, earlier: pickTexts(earlier), later: pickTexts(later) }, TEXT_JOINS);
  // At equal times this device's one stays.
  const winner = there.updated_at > own.updated_at ? there : own;
  if (TEXT_NAMES.every((name) => texts[name] === winner[name])) return listed;
  // Every device takes what is later.
  return { ...withoutRowId(later), ...texts, updated_at: later.updated_at + 1000 };
}

function pickTexts({ content, description, tags }: TodoTexts): TodoTexts {
  return { content, description, tags };
}
