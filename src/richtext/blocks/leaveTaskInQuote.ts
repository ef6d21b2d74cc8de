import type { CommandProps } from '@tiptap/core';

/** A task can be no heading and no code. Left to the framework, it would take the others out of the callout around them. */
export function leaveTaskInQuote({ state, commands }: CommandProps, item = 'taskItem'): boolean {
  // The state follows its transaction when it is asked for that.
  const { $from } = state.tr.selection;
  const isItem = $from.depth > 3 && $from.node(-1).type.name === item;
  return isItem && $from.node(-3).type.name === 'blockquote' && commands.liftListItem(item);
}
