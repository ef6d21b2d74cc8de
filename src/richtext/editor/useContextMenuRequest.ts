import type { Editor } from '@tiptap/core';
import { type RefObject, useCallback, useEffect, useMemo, useState } from 'react';
import { CONTEXT_MENU_WIDTH, FLOATING_MENU_MARGIN, placeContextMenu } from './placeContextMenu';

const LEAST_MAX_HEIGHT = 180;
const USUAL_HEIGHT = 360;

/** Where the menu is wanted, in pixels of the window. */
export interface ContextMenuRequest {
  readonly left: number;
  readonly top: number;
  readonly maxHeight: number;
}

export interface ContextMenuState {
  readonly request: ContextMenuRequest | null;
  readonly close: () => void;
}

/** A right click in the text asks for the editor's own menu. */
export function useContextMenuRequest(
  editor: Editor,
  containerRef: RefObject<HTMLElement | null>,
): ContextMenuState {
  const [request, setRequest] = useState<ContextMenuRequest | null>(null);
  const close = useCallback(() => setRequest(null), []);
  useEffect(() => {
    const container = containerRef.current;
    if (!container) return;
    const open = (event: MouseEvent) => {
      const { target } = event;
      if (!(target instanceof Element) || !editor.view.dom.contains(target)) return;
      if (target.closest('[data-editor-context-menu]')) return;
      event.preventDefault();
      event.stopPropagation();
      moveCaretTo(editor, event);
      setRequest(placeAt(event, container.getBoundingClientRect()));
    };
    // React hears events at the root of the page. Further down, a node view with a menu of its own would never get them.
    const answer = (event: MouseEvent) => event.defaultPrevented || open(event);
    document.addEventListener('contextmenu', answer);
    return () => document.removeEventListener('contextmenu', answer);
  }, [editor, containerRef]);
  return useMemo(() => ({ request, close }), [request, close]);
}

/** A click inside the selection leaves it as it is: the menu is about that. */
function moveCaretTo(editor: Editor, { clientX: left, clientY: top }: MouseEvent): void {
  const at = editor.view.posAtCoords({ left, top })?.pos;
  const { empty, ranges } = editor.state.selection;
  // Each of several selected cells is a range.
  const isInside = ranges.some(({ $from, $to }) => at !== undefined && at >= $from.pos && at <= $to.pos);
  if (at !== undefined && (empty || !isInside)) editor.commands.setTextSelection(at);
  editor.view.focus();
}

function placeAt({ clientX, clientY }: MouseEvent, container: DOMRect): ContextMenuRequest {
  const maxHeight = Math.max(LEAST_MAX_HEIGHT, container.height - 2 * FLOATING_MENU_MARGIN);
  const height = Math.min(USUAL_HEIGHT, maxHeight);
  return { ...placeContextMenu(clientX, clientY, container, CONTEXT_MENU_WIDTH, height), maxHeight };
}
