import { errorMessage } from '../../../common/errorMessage';
import type { PageNote } from '../../../common/types/notes/note';
import { mainNoteWindow } from '../../store/saving/NoteWindow';
import { backgroundSaves } from '../../store/saving/pageSaves';
import { UnsavedText } from '../../store/saving/UnsavedText';
import { useStore } from '../../store/useStore';
import { notifyError } from '../../ui/notify/notify';
import { openHiddenField } from '../../utils/dom/openHiddenField';

type NoteId = PageNote['id'];

let latest: EarlyWords | undefined;
/** Of a note that could not be made. They go into the next one. */
let homeless = '';

/** What the user types between the wish for a new note and the moment its editor stands. */
export class EarlyWords {
  private readonly field = openHiddenField(homeless);
  private noteId?: NoteId;
  private isLeft = false;
  private stopWatching?: () => void;

  constructor() {
    homeless = '';
    latest?.leave();
    latest = this;
  }

  /** The note is made and shown, and its editor is on the way. */
  belongTo(noteId: NoteId): void {
    this.noteId = noteId;
    if (this.isLeft) this.save(noteId);
    else {
      this.stopWatching = useStore.subscribe(({ selectedNoteId, currentView }) => {
        if (selectedNoteId !== noteId || currentView !== 'notes') this.leave();
      });
    }
  }

  /** No note could be made. */
  giveUp(): void {
    if (this.isAwaited()) this.field.giveFocusBack();
    homeless += this.take();
  }

  isMeantFor(noteId: NoteId): boolean {
    return this.noteId === noteId;
  }

  /** Whether the user is typing them. */
  isAwaited(): boolean {
    return document.activeElement === this.field.area;
  }

  take(): string {
    const { area } = this.field;
    const text = area.value;
    area.value = '';
    area.remove();
    this.stopWatching?.();
    return text;
  }

  /** The user has gone on elsewhere, such as in the next new note: no editor will ask for them. */
  private leave(): void {
    this.isLeft = true;
    if (this.noteId !== undefined) this.save(this.noteId);
  }

  private save(noteId: NoteId): void {
    const typed = this.take();
    if (typed === '') return;
    const isSource = useStore.getState().editorMode === 'markdown';
    const content = isSource ? typed : typed.replaceAll('\n', '\n\n');
    const text = new UnsavedText({ noteId, buildUpdates: () => ({ content }) });
    backgroundSaves.save(text, mainNoteWindow).catch((error) => notifyError(errorMessage(error)));
  }
}

/** For the editor of an empty note: gives it the focus and the words that were typed for it. */
export function welcomeWriter(noteId: NoteId, focus: () => void): string {
  // The user is writing the next note already.
  if (latest?.isAwaited() && !latest.isMeantFor(noteId)) return '';
  focus();
  return latest?.isMeantFor(noteId) ? latest.take() : '';
}
