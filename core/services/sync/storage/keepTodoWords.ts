import type { TodoTexts } from '../../../../common/types/todos/todo';
import { joinFields } from '../../../utils/joining/joinFields';
import { TEXT_JOINS, TEXT_NAMES } from '../../todos/mergeTexts';
import { findCommonText } from '../commonText';
import { type ListedTodo, type TodoItem, withoutRowId } from '../records';
import { textOf } from './AgreedTodos';
import { inOrder, settle } from './joinTodos';

/**
 * The server's todo where nobody knows what it and this device's one grew out of. Of its fields the later ones count, but a
 * todo has no history: the words of both stay.
 */
export function keepTodoWords(own: TodoItem | undefined, listed: ListedTodo): ListedTodo {
  if (!own || own.is_deleted || listed.is_deleted === 1) return listed;
  const there = settle(listed);
  const [earlier, later] = inOrder(own, there);
  const base = findCommonTexts(own, there);
  const texts = joinFields({ base, earlier: pickTexts(earlier), later: pickTexts(later) }, TEXT_JOINS);
  // At equal times this device's one stays.
  const winner = there.updated_at > own.updated_at ? there : own;
  if (TEXT_NAMES.every((name) => texts[name] === winner[name])) return listed;
  // Every device takes what is later.
  return { ...withoutRowId(later), ...texts, updated_at: later.updated_at + 1000 };
}

/**
 * What both had in common of a list whose writer may not have seen all of that. Of the other fields the first of the guesses
 * counts that isn't later than the list, but no word that only one side has counts as deleted by the other.
 */
export function doubtWords(
  guesses: readonly ReadonlyMap<string, string>[],
  local: ReadonlyMap<string, TodoItem>,
  remote: readonly ListedTodo[],
): Map<string, string> {
  const doubted = new Map<string, string>();
  for (const listed of remote) {
    const own = local.get(listed.id);
    if (!own) continue;
    const there = settle(listed);
    const base = guesses
      .flatMap((guess) => guess.get(listed.id) ?? [])
      .map((text) => ({ text, todo: settle(JSON.parse(text)) }))
      .find(({ todo }) => todo.updated_at <= there.updated_at);
    if (!base) continue;
    const isSame = base.text === textOf(listed);
    doubted.set(
      listed.id,
      isSame ? base.text : JSON.stringify({ ...withoutRowId(base.todo), ...findCommonTexts(own, there) }),
    );
  }
  return doubted;
}

function findCommonTexts(one: TodoTexts, other: TodoTexts): TodoTexts {
  const findCommon = (name: 'content' | 'description') => findCommonText('markdown', one[name], other[name]);
  return { content: findCommon('content'), description: findCommon('description'), tags: '' };
}

function pickTexts({ content, description, tags }: TodoTexts): TodoTexts {
  return { content, description, tags };
}
