/*
 * Listens on the window for dragged files, marks the drop zone beneath them, and hands over the
 * files of a drop unless the element there has its own use for them. The one shared state is the
 * marked zone, which changes through highlight alone, so that at most one zone bears the mark.
 */
import { takeDrop } from '../../utils/dom/takeDrop';
import { isNoteFileAccepted } from './acceptedFiles';

const DROP_ZONE = '[data-note-file-drop]';
/** Such an element makes something else of files, an attachment for example. A text does so with "mixed" ones only. */
const OWN_DROP = '[data-own-file-drop]';
const TEXT = '[data-own-file-drop="mixed"]';
const HIGHLIGHT = 'data-file-drag-over';

/** Takes the files that are dropped on the window, before any element hears of them. Answers how to end it. */
export function watchFileDrops(take: (files: readonly File[]) => void): () => void {
  let highlighted: Element | null = null;
  const highlight = (zone: Element | null) => {
    if (zone === highlighted) return;
    highlighted?.removeAttribute(HIGHLIGHT);
    zone?.setAttribute(HIGHLIGHT, 'true');
    highlighted = zone;
  };

  const dragOver = (event: DragEvent) => {
    // During a drag the browser tells only the types, not the files, so whether they are accepted
    // has to wait for the drop.
    if (!event.dataTransfer?.types.includes('Files')) return;
    event.preventDefault();
    event.dataTransfer.dropEffect = 'copy';
    highlight(findAround(event, DROP_ZONE));
  };
  const drop = (event: DragEvent) => {
    highlight(null);
    const files = [...(event.dataTransfer?.files ?? [])];
    if (files.length === 0) return;
    // The text is asked about first because it matches OWN_DROP, too. On it, two note files are
    // imported, but a note file with a picture is left to the text.
    const isTaken = findAround(event, TEXT) ? !files.every(isNoteFileAccepted) : findAround(event, OWN_DROP);
    if (isTaken) return;
    // Outside a zone one accepted file is enough, and then the others go along. Within a zone even
    // a drop without any goes to take.
    if (!findAround(event, DROP_ZONE) && !files.some(isNoteFileAccepted)) return;
    takeDrop(event);
    take(files);
  };
  // Between two elements relatedTarget names the one entered. It is null when the drag leaves the
  // window.
  const dragLeave = ({ relatedTarget }: DragEvent) => {
    if (!relatedTarget) highlight(null);
  };
  const dragEnd = () => highlight(null);

  window.addEventListener('dragover', dragOver, true);
  window.addEventListener('drop', drop, true);
  window.addEventListener('dragleave', dragLeave, true);
  window.addEventListener('dragend', dragEnd, true);
  // Removal works only with the same functions and the same capture flag as above.
  return () => {
    highlight(null);
    window.removeEventListener('dragover', dragOver, true);
    window.removeEventListener('drop', drop, true);
    window.removeEventListener('dragleave', dragLeave, true);
    window.removeEventListener('dragend', dragEnd, true);
  };
}

function findAround({ target }: DragEvent, selector: string): Element | null {
  return target instanceof Element ? target.closest(selector) : null;
}
