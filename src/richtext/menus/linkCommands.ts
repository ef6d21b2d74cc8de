import type { Editor } from '@tiptap/core';

/** The address of the link at the selection, or "". */
export function linkAddress(editor: Editor): string {
  return String(editor.getAttributes('link').href ?? '');
}

export function removeLink(editor: Editor): boolean {
  return editor.chain().focus().extendMarkRange('link').unsetLink().run();
}

export function retargetLink(editor: Editor, href: string): boolean {
  // A link that was written by the name of a definition has an address of its own from now on.
  const attributes = { href, reference: null };
  return editor.chain().focus().extendMarkRange('link').setLink(attributes).run();
}
