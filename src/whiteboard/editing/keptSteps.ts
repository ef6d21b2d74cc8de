import type { NoteRecord } from '../../../common/types/notes/note';
import { forComponent } from '../../utils/whiteboards/drawingComponent';
import type { BoardSteps } from '../scene/componentSteps';
import type { Addition } from '../scene/insertPictures';

type NoteId = NoteRecord['id'];

const MOST_BOARDS = 20;
/** Of erased pictures. They are large, and nobody else holds them. */
const MOST_CHARACTERS = 150_000_000;

/** Of the boards that were left last. The latest stands at the end. */
const kept = new Map<NoteId, BoardSteps>();

/** So that a look at another note or view doesn't end what can be undone. */
export function keepSteps(noteId: NoteId, steps: BoardSteps | undefined): void {
  if (!steps) return;
  kept.delete(noteId);
  kept.set(noteId, steps);
  forgetOldest();
}

/** For what an undone step will bring back. */
export function addToSteps(noteId: NoteId, { elements, files }: Addition): void {
  const steps = kept.get(noteId);
  if (!steps) return;
  const all = { ...steps.files, ...forComponent({ files }).files };
  keepSteps(noteId, { ...steps, elements: [...steps.elements, ...elements], files: all });
}

export function findSteps(noteId: NoteId): BoardSteps | undefined {
  return kept.get(noteId);
}

export function forgetSteps(noteId: NoteId): void {
  kept.delete(noteId);
}

function forgetOldest(): void {
  let characters = 0;
  for (const [index, [noteId, { files }]] of [...kept].reverse().entries()) {
    for (const { dataURL } of Object.values(files)) characters += dataURL.length;
    if (index > 0 && (index >= MOST_BOARDS || characters > MOST_CHARACTERS)) kept.delete(noteId);
  }
}
