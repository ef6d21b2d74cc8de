import { parseTaskLines } from './tasks';

/** What the linked tasks of a text say, by the references of their todos. */
export type TaskNames = ReadonlyMap<string, string>;

const LONGEST_CONTENT = 200;

export function readTaskNames(markdown: string): TaskNames {
  const linked = parseTaskLines(markdown).tasks.filter(({ reference, text }) => reference && text);
  return new Map(linked.map(({ reference, text }) => [reference, text]));
}

/** The tasks that stand in both texts under different names. */
export function findRenamed(before: TaskNames, after: TaskNames): [reference: string, name: string][] {
  return [...after].filter(([reference, name]) => (before.get(reference) ?? name) !== name);
}

/** Whether a todo follows its task. One whose name was another than its task's keeps it: somebody has renamed it since. */
export function followsTask(content: string, oldName: string, name: string): boolean {
  return isInStep(oldName, content) && !isInStep(name, content);
}

export function toTodoContent(text: string): string {
  return [...asOneLine(text)].slice(0, LONGEST_CONTENT).join('').trimEnd();
}

/** Whether a task says what its todo says, as far as each of them can. */
export function isInStep(text: string, content: string): boolean {
  return [asOneLine(text), toTodoContent(text)].includes(asOneLine(content));
}

/** As a task line is stored. */
export function asOneLine(text: string): string {
  return text.replace(/\r\n|[\r\n\t\u00a0]/g, ' ').trim();
}
