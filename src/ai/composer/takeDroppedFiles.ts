import type { DragEvent } from 'react';

/** For an element whose dropped files go with the message. Dragged text is left to the browser. */
export function takeDroppedFiles(take: (files: readonly File[]) => void) {
  return {
    // Tells the window not to make notes of them.
    'data-own-file-drop': '',
    onDragOver: (event: DragEvent) => {
      if (!event.dataTransfer.types.includes('Files')) return;
      event.preventDefault();
      event.dataTransfer.dropEffect = 'copy';
    },
    onDrop: (event: DragEvent) => {
      if (event.dataTransfer.files.length === 0) return;
      event.preventDefault();
      event.stopPropagation();
      take([...event.dataTransfer.files]);
    },
  };
}
