/*
 * Draws a note as a card and keeps drawn cards in step with their notes. The box carries a
 * reference in its customData, by which a refresh finds the note again, while its words are a text
 * element tied to the box by containerId. A refresh rewrites, measures and places only the texts
 * that differ.
 */
import type { ExcalidrawElement } from '@excalidraw/excalidraw/element/types';
import { findShareBefore } from '../../../common/findShareBefore';
import { CARD_KIND, isNoteCard } from '../../../common/isNoteCard';
import type { PageNote } from '../../../common/types/notes/note';
import { readAllNotes } from '../../store/main/notes/AllNotes';
import { type DrawingComponent, loadDrawingComponent } from '../../utils/whiteboards/drawingComponent';
import type { DrawingApi } from '../scene/componentScene';
import { type Label, measureText } from '../scene/TextSizes';
import { addInMiddle, type SceneEdit } from './insertDiagrams';
import { noteReferenceText } from './noteReferenceText';

/** Of the component, between a box and its words. */
const PADDING = 5;

export async function drawNoteCard(note: PageNote, strokeColor: string): Promise<SceneEdit> {
  const { convertToExcalidrawElements } = await loadDrawingComponent();
  const reference = String(note.sync_id || note.id);
  // Laid out at the origin, as addInMiddle moves the whole to the middle of the view.
  const elements = convertToExcalidrawElements([
    {
      type: 'rectangle',
      x: 0,
      y: 0,
      width: 320,
      height: 230,
      backgroundColor: '#f2f2f3',
      fillStyle: 'solid',
      strokeColor,
      roughness: 0,
      link: `app://note/${encodeURIComponent(reference)}`,
      customData: { kind: CARD_KIND, reference },
      label: {
        text: noteReferenceText(note),
        fontSize: 16,
        fontFamily: 2,
        textAlign: 'left',
        verticalAlign: 'top',
      },
    },
  ]);
  return addInMiddle({ elements, files: {} });
}

/** Lets the cards say what their notes say now. It is a change like any other, and is saved as one. */
export async function refreshNoteCards(api: DrawingApi): Promise<void> {
  // Without a card on the board, neither the notes nor the component need to be loaded.
  if (!api.getSceneElements().some(isNoteCard)) return;
  const [notes, component] = await Promise.all([readAllNotes(), loadDrawingComponent()]);

  // Read after the wait, so that changes made during it aren't overwritten. Deleted elements are
  // included because the scene is replaced by this whole list.
  const elements = api.getSceneElementsIncludingDeleted();
  const cards = new Map(
    api.getSceneElements().flatMap((card) => (isNoteCard(card) ? [[card.id, card]] : [])),
  );
  const refreshed = elements.map((element) => {
    const card = element.type === 'text' && !element.isDeleted && cards.get(element.containerId ?? '');
    if (!card) return element;
    const reference = String(card.customData?.reference);
    // Both ids are tried, since drawNoteCard stores sync_id or, without one, id. For a note not
    // found, the card says that it is gone.
    const text = noteReferenceText(
      notes.find(({ id, sync_id }) => sync_id === reference || String(id) === reference),
    );
    // The original text has no line breaks from wrapping, so it can be compared. An unchanged
    // element is returned as the same object, which the check below relies on.
    return element.originalText === text ? element : relabel(component, card, element, text);
  });
  if (refreshed.every((element, index) => element === elements[index])) return;
  // NEVER keeps the refresh out of the undo history.
  api.updateScene({ elements: refreshed, captureUpdate: component.CaptureUpdateAction.NEVER });
}

/** A text is drawn only as far as its box reaches, so it is measured again, and put where the component would have it. */
function relabel(component: DrawingComponent, card: ExcalidrawElement, label: Label, written: string) {
  const changed = component.newElementWith(label, { text: written, originalText: written });
  const { text, width, height } = measureText(component, changed, card);
  // The room is what the card leaves beside the text. For a card 320 wide at x = 0 and a text of
  // 100 it is 220: a share of 0 gives 5, of 0.5 gives 110, of 1 gives 215.
  const place = (start: number, room: number, align: string) =>
    start + PADDING + (room - 2 * PADDING) * findShareBefore(align);
  const x = place(card.x, card.width - width, label.textAlign);
  const y = place(card.y, card.height - height, label.verticalAlign);
  return { ...changed, text, x, y, width, height };
}
