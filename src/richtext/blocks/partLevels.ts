import { type Selection, TextSelection } from '@tiptap/pm/state';
import { isList } from '../bridge/writing/listRules';

/**
 * What is selected from below one item to another one beside it, in parts of one level, from the last. Taken together, the item
 * around the first lines would change as well, and lose its tick and its todo.
 */
export function partLevels(selection: Selection): readonly Selection[] {
  const { $from, $to } = selection;
  const depth = $from.sharedDepth($to.pos);
  if (!isList($from.node(depth)) || !isList($from.node(depth + 2))) return [selection];
  const $end = $from.doc.resolve($from.after(depth + 1));
  return [...partLevels(TextSelection.between($end, $to)), ...partLevels(TextSelection.between($from, $end))];
}
