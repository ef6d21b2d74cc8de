import { compareLists } from '../compareLists';
import { readWords } from '../markdown/shownWords';
import { TODO_ADDRESS } from '../markdown/taskLines';
import { parseTaskLines, type TaskLine, type TaskLines } from '../markdown/tasks';
import { todoReferenceMarkdown } from '../markdown/todoReferences';

interface KeptLinks {
  readonly content: string;
  /** The tasks that are no longer linked to their todos, since nothing says the same. */
  readonly unlinked: readonly string[];
}

/** Models write the words of a linked task anew and leave out its link, or the todo would lose its line. */
export function keepTaskLinks(before: string, after: string): KeptLinks {
  const old = parseTaskLines(before);
  const missing = new Set(old.tasks.filter((task) => isMissing(task, after)));
  if (missing.size === 0) return { content: after, unlinked: [] };

  const fresh = parseTaskLines(after);
  const written = [...fresh.lines];
  const places = findPlaces(readLines(old), readLines(fresh));
  const plain = new Set(old.tasks.flatMap((task) => (task.reference ? [] : (places.get(task.index) ?? []))));
  const free = new Set(fresh.tasks.filter(({ reference, index }) => !reference && !plain.has(index)));
  const giveBack = (isIt: (lost: TaskLine, task: TaskLine) => boolean) => {
    for (const lost of missing) {
      const task = [...free].find((one) => isIt(lost, one));
      if (!task) continue;
      const { index, prefix, checked, suffix } = task;
      written[index] =
        `${prefix}${checked ? 'x' : ' '}${suffix}${todoReferenceMarkdown(lost.text, lost.reference)}`;
      free.delete(task);
      missing.delete(lost);
    }
  };
  // Several can have the same words, as "买菜" below each day. Those that stay in their places come first.
  giveBack((lost, { index }) => places.get(lost.index) === index);
  giveBack((lost, task) => wordsOf(task) === lost.text);
  const content = written.join('\n');
  const unlinked = [...missing].filter((task) => isMissing(task, content));
  return { content, unlinked: unlinked.map(({ text }) => text) };
}

function isMissing({ reference }: TaskLine, content: string): boolean {
  return reference !== '' && !content.includes(TODO_ADDRESS + encodeURIComponent(reference));
}

/** Of the lines that are in both texts. */
function findPlaces(from: readonly string[], to: readonly string[]): ReadonlyMap<number, number> {
  const places = new Map<number, number>();
  let [index, place] = [0, 0];
  const end = { start: from.length, end: from.length, newEnd: to.length };
  for (const difference of [...compareLists(from, to), end]) {
    while (index < difference.start) places.set(index++, place++);
    [index, place] = [difference.end, difference.newEnd];
  }
  return places;
}

/** With the words and the tick of each task, but not its link. */
function readLines({ lines, tasks }: TaskLines): string[] {
  const read = [...lines];
  for (const task of tasks) read[task.index] = `[${task.checked ? 'x' : ' '}] ${wordsOf(task)}`;
  return read;
}

function wordsOf({ text, reference }: TaskLine): string {
  return reference ? text : readWords(text);
}
