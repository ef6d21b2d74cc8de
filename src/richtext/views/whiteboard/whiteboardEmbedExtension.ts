import { ReactNodeViewRenderer } from '@tiptap/react';
import { WhiteboardEmbed } from '../../schema/embeds';
import { WhiteboardEmbedView } from './WhiteboardEmbedView';

export const whiteboardEmbedExtension = WhiteboardEmbed.extend({
  addNodeView: () => (props) => {
    const view = ReactNodeViewRenderer(WhiteboardEmbedView)(props);
    // The usual rule knows the drag handle, but would give presses, pastes and drops on the canvas to the text.
    const stopEvent = view.stopEvent?.bind(view);
    view.stopEvent = (event) => isOnCanvas(event) || (stopEvent?.(event) ?? false);
    return view;
  },
});

function isOnCanvas({ target, type }: Event): boolean {
  if (!(target instanceof Element)) return false;
  // What is dragged over a board that is only shown is on its way into the text.
  const isDrag = type.startsWith('drag') || type === 'drop';
  return target.closest(isDrag ? '[data-canvas-editing]' : '[data-whiteboard-editor]') !== null;
}
