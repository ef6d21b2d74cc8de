import { asOneLine, isInStep } from './taskNames';
import { parseTaskLines } from './tasks';
import { NAMELESS, todoReferenceMarkdown } from './todoReferences';

export const TODO_ADDRESS = 'app://todo/';

/** What a task says, in its line or in its todo. */
export interface TaskState {
  readonly name: string;
  readonly isDone: boolean;
}

/** A todo says something else than its lines in notes, which follow it. */
export interface TaskChange {
  readonly reference: string;
  /** A line that says anything else is being written, and counts when it is saved. Without it, all lines follow. */
  readonly from?: TaskState;
  readonly to: TaskState;
}

/** What the lines of linked tasks say, by the references of their todos. One that was copied has several. */
export function readTasks(markdown: string): ReadonlyMap<string, readonly TaskState[]> {
  const states = new Map<string, TaskState[]>();
  if (!markdown.includes(TODO_ADDRESS)) return states;
  for (const { reference, text, checked } of parseTaskLines(markdown).tasks) {
    if (reference) states.set(reference, [...(states.get(reference) ?? []), { name: text, isDone: checked }]);
  }
  return states;
}

/** The line that says something else than the todo. Beside one with its name, a line with another was only copied from it. */
export function findOther(lines: readonly TaskState[], todo: TaskState): TaskState | undefined {
  const named = lines.filter(({ name }) => isInStep(name, todo.name));
  return named.length > 0 ? named.find(({ isDone }) => isDone !== todo.isDone) : lines.at(-1);
}

/** Its words were taken out, perhaps for others that are still to come. */
export function isNameless({ name }: TaskState): boolean {
  return name === '' || name === NAMELESS;
}

/** What a line says after the change. */
export function followTodo(line: TaskState, { from, to }: TaskChange): TaskState {
  const isOld = from ? isInStep(line.name, from.name) : true;
  return {
    name: isOld && !isInStep(line.name, to.name) ? withHiddenEnd(to.name, line.name, from?.name) : line.name,
    isDone: !from || line.isDone === from.isDone ? to.isDone : line.isDone,
  };
}

/** As far as a text has taken the change in: a line in which somebody is writing keeps its words. */
export function pickFollowed(markdown: string, change: TaskChange): TaskChange {
  const { reference, from, to } = change;
  const line = readTasks(markdown).get(reference)?.at(-1);
  const isWritten = from && line && !isInStep(line.name, to.name);
  return isWritten ? { ...change, to: { ...to, name: from.name } } : change;
}

/** Answers the very text when none of its lines has to follow. */
export function writeTask(markdown: string, change: TaskChange): string {
  if (!markdown.includes(TODO_ADDRESS)) return markdown;
  const { lines, tasks } = parseTaskLines(markdown);
  const written = [...lines];
  for (const { index, prefix, suffix, reference, text, checked } of tasks) {
    if (reference !== change.reference) continue;
    const { name, isDone } = followTodo({ name: text, isDone: checked }, change);
    if (name === text && isDone === checked) continue;
    const rest = name === text ? (lines[index] ?? '').slice(`${prefix} ${suffix}`.length) : undefined;
    written[index] =
      `${prefix}${isDone ? 'x' : ' '}${suffix}${rest ?? todoReferenceMarkdown(name, reference)}`;
  }
  return written.join('\n');
}

/** Each Chinese letter counts as one. */
const LAST_WORD = /(?:(?!\p{Script=Han})\S)+$|\S$/u;

/** Who renamed the todo of a long task saw only its beginning. The rest of the line stays. */
function withHiddenEnd(name: string, text: string, seen = text): string {
  if (asOneLine(seen) === asOneLine(text)) return name;
  const hidden = asOneLine(text).slice(seen.length);
  const [lastWord = ''] = LAST_WORD.exec(seen) ?? [];
  const isJoined = /^\s|^$/.test(hidden) || name.endsWith(lastWord);
  return `${name}${isJoined ? '' : ' '}${hidden}`;
}
