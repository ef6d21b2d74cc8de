import { isNameless, readTasks, type TaskState, writeTask } from '../../../common/markdown/taskLines';
import { changeSameLine, joinTexts } from '../../utils/joining/joinTexts';
import { joinTitles } from '../../utils/joining/joinWords';
import type { States } from '../../utils/joining/states';

/** Joins two changes of a note. */
export function joinNoteTexts(states: States<string>): string {
  return joinTexts(agreeOnTasks(states));
}

/** Whether both have written something else in the same line. That of a task also changes when nobody has opened the note. */
export function changeSameWords(states: States<string>): boolean {
  return changeSameLine(agreeOnTasks(states));
}

/** A task with a todo has one line, also when both have renamed it: it is joined like the todo. */
function agreeOnTasks({ base = '', earlier, later }: States<string>): States<string> {
  const states = { base, earlier, later };
  if (base === earlier || base === later || earlier === later) return states;
  const [present, wanted] = [readSingle(earlier), readSingle(later)];
  for (const [reference, before] of readSingle(base)) {
    const [ours, theirs] = [present.get(reference), wanted.get(reference)];
    if (!ours || !theirs) continue;
    const to = joinTask({ base: before, earlier: ours, later: theirs });
    for (const side of ['base', 'earlier', 'later'] as const)
      states[side] = writeTask(states[side], { reference, to });
  }
  return states;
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
