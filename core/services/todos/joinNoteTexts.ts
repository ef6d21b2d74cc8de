import { isNameless, readTasks, type TaskState, writeTask } from '../../../common/markdown/taskLines';
import { joinTexts } from '../../utils/joining/joinTexts';
import { joinTitles } from '../../utils/joining/joinWords';
import type { States } from '../../utils/joining/states';

/** Joins two changes of a note. A task with a todo has one line, also when both have renamed it: it is joined like the todo. */
export function joinNoteTexts({ base = '', earlier, later }: States<string>): string {
  if (base === earlier || base === later || earlier === later) return joinTexts({ base, earlier, later });
  const states = { base, earlier, later };
  const [present, wanted] = [readSingle(earlier), readSingle(later)];
  for (const [reference, before] of readSingle(base)) {
    const [ours, theirs] = [present.get(reference), wanted.get(reference)];
    if (!ours || !theirs) continue;
    const to = joinTask({ base: before, earlier: ours, later: theirs });
    for (const side of ['base', 'earlier', 'later'] as const)
      states[side] = writeTask(states[side], { reference, to });
  }
  return joinTexts(states);
}

/** The text with its tasks as the other one has them. */
export function withTasksOf(other: string, text: string): string {
  return [...readSingle(other)].reduce(
    (written, [reference, to]) => writeTask(written, { reference, to }),
    text,
  );
}

/** A line that was copied in the source may have become another task, which keeps its own name. */
function readSingle(text: string): ReadonlyMap<string, TaskState> {
  return new Map(
    [...readTasks(text)].flatMap(([name, [line, ...copies]]) =>
      line && copies.length === 0 ? [[name, line]] : [],
    ),
  );
}

function joinTask({ base, earlier, later }: Record<'base' | 'earlier' | 'later', TaskState>): TaskState {
  return {
    name: joinTitles({ base: base.name, earlier: nameOf(earlier, base), later: nameOf(later, base) }),
    isDone: later.isDone === base.isDone ? earlier.isDone : later.isDone,
  };
}

/** Words that were taken out are no other name. */
function nameOf(line: TaskState, base: TaskState): string {
  return isNameless(line) ? base.name : line.name;
}
