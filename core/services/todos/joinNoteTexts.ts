import { readTasks, type TaskState, writeTask } from '../../../common/markdown/taskLines';
import { joinTexts } from '../../utils/joining/joinTexts';
import { joinTitles } from '../../utils/joining/joinWords';
import type { States } from '../../utils/joining/states';

/** Joins two changes of a note. A task with a todo has one line, also when both have renamed it: it is joined like the todo. */
export function joinNoteTexts({ base = '', earlier, later }: States<string>): string {
  if (base === earlier || base === later || earlier === later) return joinTexts({ base, earlier, later });
  const states = { base, earlier, later };
  const [present, wanted] = [readTasks(earlier), readTasks(later)];
  for (const [reference, before] of readTasks(base)) {
    const [was, ours, theirs] = [before, present.get(reference), wanted.get(reference)].map((list) =>
      list?.at(-1),
    );
    if (!was || !ours || !theirs) continue;
    const to = joinTask({ base: was, earlier: ours, later: theirs });
    for (const side of ['base', 'earlier', 'later'] as const)
      states[side] = writeTask(states[side], { reference, to });
  }
  return joinTexts(states);
}

function joinTask({ base, earlier, later }: Record<'base' | 'earlier' | 'later', TaskState>): TaskState {
  return {
    name: joinTitles({ base: base.name, earlier: earlier.name, later: later.name }),
    isDone: later.isDone === base.isDone ? earlier.isDone : later.isDone,
  };
}
