import type { DragEvent } from 'react';
import type { Capture } from './Capture';

export function carriesFiles({ dataTransfer }: DragEvent): boolean {
  return dataTransfer.types.includes('Files');
}

/** For the element around the composer. Dragged text is left to the browser, which drops it into a field. */
export function takeDroppedFiles(capture: Capture) {
  return {
    // Tells the window not to make notes of them.
    'data-own-file-drop': '',
    onDragOver: (event: DragEvent) => {
      if (!carriesFiles(event)) return;
      event.preventDefault();
      event.dataTransfer.dropEffect = 'copy';
    },
    onDrop: (event: DragEvent) => {
      if (!carriesFiles(event)) return;
      event.preventDefault();
      event.stopPropagation();
      void capture.importFiles([...event.dataTransfer.files]);
    },
  };
}
