import type { CommandProps } from '@tiptap/core';
import { type Selection, TextSelection } from '@tiptap/pm/state';
import { leaveLineBelow } from './leaveLineBelow';

/** They say where a text leads, or that a sign of it is meant as such. */
const NO_FORMATS = new Set(['link', 'wikiLink', 'literal']);

interface Stretch {
  readonly from: number;
  to: number;
}

/** Takes marks, headings, lists and quotes away. Tasks stay: they would lose their ticks and their todos. */
export function clearFormat({ tr, dispatch, state, commands }: CommandProps): boolean {
  if (!dispatch) return true;
  leaveLineBelow(tr);
  const { selection } = tr;
  const formats = Object.values(state.schema.marks).filter(({ name }) => !NO_FORMATS.has(name));
  for (const { $from, $to } of selection.ranges) {
    for (const format of formats) tr.removeMark($from.pos, $to.pos, format);
  }
  const stretches = findStretches(selection);
  if (!stretches) return commands.clearNodes();
  const before = tr.steps.length;
  // From the last, so that the positions of the others hold.
  for (const { from, to } of stretches.reverse()) {
    tr.setSelection(TextSelection.create(tr.doc, from, to));
    commands.clearNodes();
  }
  tr.setSelection(selection.map(tr.doc, tr.mapping.slice(before)));
  return true;
}

/** The lines between the selected tasks, if there are any tasks. */
function findStretches({ $from, from, to }: Selection): Stretch[] | undefined {
  const stretches: Stretch[] = [];
  let open: Stretch | undefined;
  let hasTasks = false;
  $from.doc.nodesBetween(from, to, (node, position) => {
    if (node.type.name === 'taskList') {
      hasTasks = true;
      open = undefined;
      return false;
    }
    if (!node.isTextblock) return true;
    const end = position + 1 + node.content.size;
    if (open) open.to = end;
    else {
      open = { from: position + 1, to: end };
      stretches.push(open);
    }
    return false;
  });
  return hasTasks ? stretches : undefined;
}
