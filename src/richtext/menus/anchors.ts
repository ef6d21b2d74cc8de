import type { Editor } from '@tiptap/core';

/** In pixels of the window. Without `bottom` and `right` it is a point. */
export interface Anchor {
  readonly top: number;
  readonly left: number;
  readonly bottom?: number;
  readonly right?: number;
}

export function linkAnchorRect(editor: Editor): Anchor | null {
  return enclosingRect(editor, 'a') ?? caretRect(editor);
}

export function tableCellAnchorRect(editor: Editor): Anchor | null {
  return enclosingRect(editor, 'td, th') ?? caretRect(editor);
}

export function calloutAnchorRect(editor: Editor): Anchor | null {
  const box = enclosingRect(editor, 'blockquote.callout-block');
  return box ? { top: box.top, left: box.left } : null;
}

export function caretRect({ view, state }: Editor): Anchor | null {
  try {
    return view.coordsAtPos(state.selection.from);
  } catch {
    return null; // The text isn't laid out.
  }
}

function enclosingRect({ view, state }: Editor, selector: string): DOMRect | undefined {
  const { from, empty } = state.selection;
  try {
    // A selected word begins where the text before it ends, and belongs to what follows.
    const { node } = view.domAtPos(from, empty ? 0 : 1);
    return (node instanceof Element ? node : node.parentElement)?.closest(selector)?.getBoundingClientRect();
  } catch {
    return undefined; // The text isn't laid out.
  }
}
