import type { Editor, Range } from '@tiptap/core';
import type { Node } from '@tiptap/pm/model';
import { commitBlocks, copyBlocks, duplicateBlocks } from './chosenBlocks';

export interface BlockRange extends Range {
  readonly node: Node;
}

/** The block in which the selection begins. There is none for a selected picture or embed of the top level. */
export function innermostSelectionBlock({ state }: Editor): BlockRange | null {
  const { $from } = state.selection;
  if ($from.depth === 0) return null;
  // A selection of cells begins in the cell itself, and one cell more or less would tear the table.
  const $in = $from.parent.type.spec.tableRole && $from.nodeAfter ? state.doc.resolve($from.pos + 1) : $from;
  return $in.parent.type.spec.tableRole ? null : { from: $in.before(), to: $in.after(), node: $in.parent };
}

export async function copyCurrentBlock(editor: Editor): Promise<void> {
  const block = innermostSelectionBlock(editor);
  if (block) await copyBlocks(editor, [block]);
}

export function duplicateCurrentBlock(editor: Editor): boolean {
  const block = innermostSelectionBlock(editor);
  return block !== null && duplicateBlocks(editor, [block]);
}

/** An item or a quote that held nothing else goes with it. */
export function deleteCurrentBlock(editor: Editor): boolean {
  const block = innermostSelectionBlock(editor);
  return (
    block !== null && commitBlocks(editor, editor.state.tr.deleteRange(block.from, block.to), block.from)
  );
}
