import type { Editor } from '@tiptap/core';

/** In pixels of the window. Without `bottom` and `right` it is a point. */
export interface Anchor {
  readonly top: number;
  readonly left: number;
  readonly bottom?: number;
  readonly right?: number;
}

export type FrameBox = Readonly<Record<'top' | 'left' | 'width' | 'height', number>>;

export function linkAnchorRect(editor: Editor): Anchor | null {
  return findAround(editor, 'a')?.getBoundingClientRect() ?? caretRect(editor);
}

/** As high as the table that holds the selection, and as wide as the text with its margins. */
export function tableMarginBox(editor: Editor): FrameBox | undefined {
  const table = findAround(editor, '.tableWrapper')?.getBoundingClientRect();
  const { left, width } = editor.view.dom.getBoundingClientRect();
  return table && { top: table.top, height: table.height, left, width };
}

/** The title of the callout that holds the selection, as wide as its text. */
export function calloutTitleBox(editor: Editor): FrameBox | undefined {
  const title = findAround(editor, 'blockquote.callout-block')?.querySelector(':scope > .callout-header');
  if (!title) return undefined;
  const { top, left, width, height } = title.getBoundingClientRect();
  return { top, left, width, height };
}

export function caretRect({ view, state }: Editor): Anchor | null {
  try {
    return view.coordsAtPos(state.selection.from);
  } catch {
    return null; // The text isn't laid out.
  }
}

function findAround({ view, state }: Editor, selector: string): Element | null | undefined {
  const { from, empty } = state.selection;
  try {
    // A selected word begins where the text before it ends, and belongs to what follows.
    const { node } = view.domAtPos(from, empty ? 0 : 1);
    return (node instanceof Element ? node : node.parentElement)?.closest(selector);
  } catch {
    return undefined; // The text isn't laid out.
  }
}
