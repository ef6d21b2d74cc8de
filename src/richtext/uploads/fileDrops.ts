import type { Editor } from '@tiptap/core';
import { uploadsOf } from './Uploads';

/**
 * Takes the files that are dropped on an area around an editor, ahead of the editor and of the window. Other drops are
 * left to the editor. Answers how to end it.
 */
export function takeFileDrops(area: HTMLElement, editor: Editor): () => void {
  const allow = (event: DragEvent) => {
    if (!event.dataTransfer || isForCanvas(event) || !bringsFiles(event.dataTransfer, editor)) return;
    event.preventDefault();
    event.dataTransfer.dropEffect = 'copy';
  };
  const take = (event: DragEvent) => {
    const { dataTransfer, clientX: left, clientY: top } = event;
    if (!dataTransfer?.files.length || isForCanvas(event) || !bringsFiles(dataTransfer, editor)) return;
    event.preventDefault();
    event.stopPropagation();
    // The line that shows where a drop would go doesn't hear of this one.
    editor.view.dom.dispatchEvent(new Event('dragend'));
    const isBelowText = top > editor.view.dom.getBoundingClientRect().bottom;
    const position = isBelowText
      ? editor.state.doc.content.size
      : editor.view.posAtCoords({ left, top })?.pos;
    void uploadsOf(editor).saveFiles([...dataTransfer.files], position);
  };

  const listening = new AbortController();
  const options = { capture: true, signal: listening.signal };
  area.addEventListener('dragover', allow, options);
  area.addEventListener('drop', take, options);
  return () => listening.abort();
}

/** An embedded whiteboard takes pictures itself while it is edited. */
function isForCanvas({ target }: DragEvent): boolean {
  return target instanceof Element && target.closest('[data-canvas-editing]') !== null;
}

function bringsFiles({ types, items }: DataTransfer, editor: Editor): boolean {
  // The browser also offers a file for a picture that is only moved within the text.
  if (editor.view.dragging) return false;
  return types.includes('Files') || [...items].some(({ kind }) => kind === 'file');
}
