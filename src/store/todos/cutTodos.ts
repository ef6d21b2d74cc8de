import { StoredItem } from '../StoredItem';

/**
 * The todos whose lines were cut last, and whether each has a line again. All windows share them, as they do the clipboard,
 * which outlives a window, too.
 */
const item = new StoredItem({ name: 'zezar-cut-todos' });

/** For each edit of the user: the todos that have a line in the text before and after it. */
export function followTodoLines(before: Iterable<string>, after: Iterable<string>, isCut = false): void {
  const [former, present] = [new Set(before), new Set(after)];
  const gone = [...former].filter((reference) => !present.has(reference));
  const come = [...present].filter((reference) => !former.has(reference));
  if (gone.length + come.length === 0) return;
  const cut = isCut && gone.length > 0 ? Object.fromEntries(gone.map((name) => [name, false])) : item.read();
  if (!cut) return;
  const lines = new Map(Object.entries(cut));
  for (const reference of gone) if (lines.has(reference)) lines.set(reference, false);
  for (const reference of come) if (lines.has(reference)) lines.set(reference, true);
  item.store(Object.fromEntries(lines));
}

/** Whether a todo that was cut stands in a text again: what is pasted of it now is a copy. */
export function hasLineAgain(reference: string): boolean {
  return item.read()?.[reference] === true;
}
