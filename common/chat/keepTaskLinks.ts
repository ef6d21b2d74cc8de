import { readWords } from '../markdown/shownWords';
import { readTasks, TODO_ADDRESS } from '../markdown/taskLines';
import { parseTaskLines } from '../markdown/tasks';
import { todoReferenceMarkdown } from '../markdown/todoReferences';

interface KeptLinks {
  readonly content: string;
  /** The tasks that are no longer linked to their todos, since nothing says the same. */
  readonly unlinked: readonly string[];
}

/** Models write the words of a linked task anew and leave out its link, or the todo would lose its line. */
export function keepTaskLinks(before: string, after: string): KeptLinks {
  const isMissing = (reference: string) => !after.includes(TODO_ADDRESS + encodeURIComponent(reference));
  const missing = [...readTasks(before)].filter(([reference]) => isMissing(reference));
  if (missing.length === 0) return { content: after, unlinked: [] };

  const { lines, tasks } = parseTaskLines(after);
  const written = [...lines];
  const free = new Set(tasks.filter(({ reference }) => reference === ''));
  const unlinked: string[] = [];
  for (const [reference, states] of missing) {
    const name = states.at(-1)?.name ?? '';
    const task = [...free].find(({ text }) => readWords(text) === name);
    if (task) {
      const { index, prefix, checked, suffix } = task;
      written[index] = `${prefix}${checked ? 'x' : ' '}${suffix}${todoReferenceMarkdown(name, reference)}`;
      free.delete(task);
    } else unlinked.push(name);
  }
  return { content: written.join('\n'), unlinked };
}
