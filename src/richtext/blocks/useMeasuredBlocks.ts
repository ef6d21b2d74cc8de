/*
 * Keeps the boxes of the top-level blocks in state while the editor is shown. Changes of the
 * document and of the size of container or text both lead to the same measuring, and the cleanup
 * ends both subscriptions.
 */
import { useLayoutEffect, useState } from 'react';
import type { EditorMenuProps } from '../menus/FloatingMenu';
import { type MeasuredBlock, measureTopLevelBlocks } from './topLevelBlocks';

/** The blocks of the text, measured anew when it changes or flows otherwise. Scrolling leaves their boxes as they are. */
export function useMeasuredBlocks({ editor, containerRef }: EditorMenuProps): readonly MeasuredBlock[] {
  const [blocks, setBlocks] = useState<readonly MeasuredBlock[]>([]);
  // A layout effect, so the first boxes are there before the browser paints.
  useLayoutEffect(() => {
    const container = containerRef.current;
    if (!container) return;
    let measured = editor.state.doc;
    const measure = () => {
      measured = editor.state.doc;
      setBlocks(measureTopLevelBlocks(editor, container));
    };
    // Transactions that just move the selection keep the same document object and need no
    // measuring.
    const follow = () => editor.state.doc === measured || measure();
    measure();
    const sizes = new ResizeObserver(measure);
    for (const element of [container, editor.view.dom]) sizes.observe(element);
    editor.on('transaction', follow);
    return () => {
      sizes.disconnect();
      editor.off('transaction', follow);
    };
  }, [editor, containerRef]);
  return blocks;
}
