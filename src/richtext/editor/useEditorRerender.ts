import type { Editor } from '@tiptap/core';
import { useEffect, useReducer } from 'react';

/** Draws the calling component anew after changes of the editor: once a frame, and not while the mouse selects. */
export function useEditorRerender(editor: Editor): void {
  const [, rerender] = useReducer((count: number) => count + 1, 0);
  useEffect(() => {
    let frame: number | undefined;
    let isPressed = false;
    let isWanted = false;
    const draw = () => {
      frame = undefined;
      if (isPressed) return;
      isWanted = false;
      rerender();
    };
    const request = () => {
      isWanted = true;
      if (!isPressed) frame ??= requestAnimationFrame(draw);
    };
    const press = ({ button }: MouseEvent) => {
      isPressed = button === 0;
    };
    const release = ({ type, target }: Event) => {
      // The press itself takes the focus from another element.
      if (type === 'blur' && target instanceof Node) return;
      isPressed = false;
      if (isWanted) request();
    };

    const listening = new AbortController();
    const options = { capture: true, signal: listening.signal };
    editor.view.dom.addEventListener('mousedown', press, options);
    for (const type of ['mouseup', 'dragend', 'blur']) window.addEventListener(type, release, options);
    // Also a change of the selection or of the focus is a transaction.
    editor.on('transaction', request);
    return () => {
      listening.abort();
      editor.off('transaction', request);
      if (frame !== undefined) cancelAnimationFrame(frame);
    };
  }, [editor]);
}
