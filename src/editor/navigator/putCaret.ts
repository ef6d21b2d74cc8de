import type { TiptapEditorHTMLElement } from '@tiptap/core';
import { caretNear } from '../../richtext/editor/carets';

/** Into the rich text that holds the place. In a preview nothing happens. Answers how to give that text the keyboard. */
export function putCaret(node: Node, offset: number): (() => void) | undefined {
  const element = node instanceof Element ? node : node.parentElement;
  const editor = element?.closest<TiptapEditorHTMLElement>('.ProseMirror')?.editor;
  if (!editor) return undefined;
  const { view, state } = editor;
  view.dispatch(state.tr.setSelection(caretNear(state.doc, view.posAtDOM(node, offset))));
  return () => view.focus();
}
