import type { Editor } from '@tiptap/core';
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
  return editor.chain().focus().extendMarkRange('link').unsetLink().run();
}

export function retargetLink(editor: Editor, href: string): boolean {
  // A link that was written by the name of a definition has an address of its own from now on.
  const attributes = { href, reference: null };
  return editor.chain().focus().extendMarkRange('link').setLink(attributes).run();
}
