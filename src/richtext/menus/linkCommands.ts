import type { ChainedCommands, Editor } from '@tiptap/core';
import { linkBeforeCaret } from '../schema/linkBeforeCaret';

export function isAtLink(editor: Editor): boolean {
  return editor.isActive('link') || linkBeforeCaret(editor.state) !== undefined;
}

/** The address of the link at the selection, or "". */
export function linkAddress(editor: Editor): string {
  const { href } = editor.getAttributes('link');
  return String(href ?? linkBeforeCaret(editor.state)?.attrs.href ?? '');
}

export function removeLink(editor: Editor): boolean {
  return inWholeLink(editor, (chain) => chain.unsetLink());
}

export function retargetLink(editor: Editor, href: string): boolean {
  // A link that was written by the name of a definition has an address of its own from now on.
  const attributes = { href, reference: null };
  return inWholeLink(editor, (chain) => chain.setLink(attributes));
}

/** The selection stays what it was: the next key would replace the words of a link that is left selected. */
function inWholeLink(editor: Editor, change: (chain: ChainedCommands) => ChainedCommands): boolean {
  const { from, to } = editor.state.selection;
  return change(editor.chain().focus().extendMarkRange('link')).setTextSelection({ from, to }).run();
}
