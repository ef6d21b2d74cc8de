import type { CommandProps } from '@tiptap/core';

/** A task can be no heading and no code. Left to the framework, it would take the others out of the callout around them. */
export function leaveTaskInQuote({ tr, commands }: CommandProps): void {
  const { $from } = tr.selection;
  const isTask = $from.depth > 3 && $from.node(-1).type.name === 'taskItem';
  if (isTask && $from.node(-3).type.name === 'blockquote') commands.liftListItem('taskItem');
}
