import { CutThings } from '../CutThings';
import { flushEditorSaves } from '../saving/saveBarrier';

/** Those whose lines were cut. */
const cutTodos = new CutThings('zezar-cut-todos');

export const { hasPlaceAgain: hasLineAgain } = cutTodos;

/** For each edit of the user: the todos that have a line in the text before and after it. */
export function followTodoLines(before: readonly string[], after: readonly string[], isCut: boolean): void {
  cutTodos.follow(before, after, isCut);
  const former = new Set(before);
  if (after.every((reference) => former.has(reference))) return;
  // Only what is written in a stored line goes to its todo, so a new one is stored before the user writes in it.
  queueMicrotask(() => void flushEditorSaves().catch(() => undefined));
}
