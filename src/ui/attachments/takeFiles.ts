import type { ClipboardEvent, DragEvent } from 'react';
import { copiedFiles } from '../../markdown/paste/copiedFiles';
import { tellNamedPictures } from '../../markdown/paste/pictures/saveNamedPictures';

/** For an element around a field whose dropped files go with its words. Dragged text is left to the browser. */
export function takeDroppedFiles(take: (files: readonly File[]) => void) {
  return {
    // Tells the window not to make notes of them.
    'data-own-file-drop': '',
    onDragOver: (event: DragEvent) => {
      if (!carriesFiles(event)) return;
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

/** For a field whose pasted files go with its words. */
export function takePastedFiles(take: (files: readonly File[]) => void) {
  return (event: ClipboardEvent): void => {
    const files = copiedFiles(event.clipboardData);
    if (files.length === 0) {
      tellNamedPictures(event.clipboardData);
      return;
    }
    event.preventDefault();
    take(files);
  };
}

export function carriesFiles({ dataTransfer }: DragEvent): boolean {
  return dataTransfer.types.includes('Files');
}
