import { unescapeWords } from '../../../../common/markdown/typedText';
import type { TodoColumns, TodoTexts } from '../../../../common/types/todos/todo';
import { moveEnd } from '../../../dao/todos/settleDates';
import { RepeatUtils } from '../../../utils/repeatUtils';
import { TEXT_NAMES } from '../../todos/mergeTexts';
import { findCommonText } from '../commonText';
import { type ListedTodo, type TodoItem, withoutRowId } from '../records';
import { textOf } from './AgreedTodos';
import { inOrder, isAsListed, joinParts, settle } from './joinTodos';
import { toTodoRow } from './todoForms';

const UNITED = [
  ...[...TEXT_NAMES, 'completions', 'focus_time_seconds', 'done', 'completed_at', 'due_date', 'end_date'],
  ...['repeat_type', 'repeat_interval', 'repeat_days', 'is_recurring', 'parent_todo_id'],
] as const satisfies readonly (keyof TodoItem)[];

/**
 * The server's todo where nobody knows what it and this device's one grew out of. Of its fields the later ones count, but a
 * todo has no history: the words of both stay, and the days on which either was done. `former` is what this device had in
 * common with another server. It tells which fields each side has changed since, and how long this one has worked.
 */
export function uniteTodos(own: TodoItem | undefined, listed: ListedTodo, former?: string): ListedTodo {
  if (!own) return listed;
  const there = settle(listed);
  const [earlier, later] = inOrder(own, there);
  const known = former ? settle(JSON.parse(former)) : undefined;
  const base = {
    // A list that is older than that may never have had it.
    ...(known && known.updated_at <= there.updated_at ? known : withoutAdditions(earlier, later)),
    ...findCommonTexts(earlier, later),
    completions: findCommonDays(earlier, later),
    // Nobody knows what both may have counted: it isn't added up.
    focus_time_seconds:
      known?.focus_time_seconds ?? Math.min(own.focus_time_seconds, there.focus_time_seconds),
  };
  const united = joinParts({ base, earlier, later });
  const joined = known ? united : keepEnd(united, earlier);
  // At equal times this device's one stays.
  const winner = there.updated_at > own.updated_at ? there : own;
  const isSame = known ? isAsListed(joined, winner) : UNITED.every((name) => joined[name] === winner[name]);
  if (isSame) return listed;
  // Every device takes what is later.
  return { ...withoutRowId(joined), updated_at: later.updated_at + 1000 };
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

/**
 * What both grew out of. One of them may have come through a calendar, whose items have no place for these fields: what it lacks
 * was never entered there, and not taken out.
 */
function withoutAdditions(earlier: TodoItem, later: TodoItem): TodoItem {
  const { repeat_type, repeat_interval, repeat_days, is_recurring } =
    later.repeat_type === 'none' ? later : earlier;
  return {
    ...earlier,
    repeat_type,
    repeat_interval,
    repeat_days,
    is_recurring,
    completed_at: later.completed_at && earlier.completed_at,
    parent_todo_id: later.parent_todo_id && earlier.parent_todo_id,
  };
}

/** An end goes with its day, which both can have moved. */
function keepEnd(joined: TodoItem, earlier: TodoItem): TodoItem {
  if (joined.end_date || !earlier.end_date) return joined;
  const moved: TodoColumns = moveEnd(toTodoRow(earlier), { due_date: joined.due_date });
  return { ...joined, end_date: moved.end_date === undefined ? earlier.end_date : moved.end_date };
}

function findCommonTexts(one: TodoTexts, other: TodoTexts): TodoTexts {
  const description = findCommonText('markdown', ...withSameSigns(one.description, other.description));
  return { content: findCommonText('markdown', one.content, other.content), description, tags: '' };
}

/**
 * What came through a calendar can say the same with more signs, such as `\*` for `*`. These count as what both had: the line with
 * fewer of them has changed since then, and stays.
 */
function withSameSigns(one: string, other: string): [string, string] {
  if (one === other) return [one, other];
  const longest = new Map<string, string>();
  for (const line of `${one}\n${other}`.split('\n')) {
    const known = longest.get(readAloud(line)) ?? '';
    if (line.length > known.length || (line.length === known.length && line > known))
      longest.set(readAloud(line), line);
  }
  const write = (text: string) =>
    text
      .split('\n')
      .map((line) => longest.get(readAloud(line)) ?? line)
      .join('\n');
  return [write(one), write(other)];
}

/** A text can have been through calendars more than once. */
function readAloud(line: string): string {
  const words = unescapeWords(line.replaceAll('&nbsp;', ' ')).trimEnd();
  return words === line ? words : readAloud(words);
}

function findCommonDays(one: TodoItem, other: TodoItem): string {
  const [days, others] = [one, other].map(({ completions }) => RepeatUtils.parseCompletions(completions));
  return JSON.stringify(days?.filter((day) => others?.includes(day)));
}
