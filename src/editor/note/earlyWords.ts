import { errorMessage } from '../../../common/errorMessage';
import type { PageNote } from '../../../common/types/notes/note';
import { mainNoteWindow } from '../../store/saving/NoteWindow';
import { backgroundSaves } from '../../store/saving/pageSaves';
import { registerEditorFlush, trackPendingSave } from '../../store/saving/saveBarrier';
import { TextBase } from '../../store/saving/TextBase';
import { UnsavedText } from '../../store/saving/UnsavedText';
import { useStore } from '../../store/useStore';
import { notifyError } from '../../ui/notify/notify';
import { type HiddenField, openHiddenField } from '../../utils/dom/openHiddenField';
import { claimWords, offerWords } from '../../utils/relayWords';
import { pause } from '../../utils/time/pause';

type NoteId = PageNote['id'];

/** The editor of an empty note. */
interface Writer {
  readonly focus: () => void;
  readonly write: (words: string) => void;
}

/** Another window that has not come by then, or has not answered, is not waited for. */
const LONGEST_WAIT_MS = 10_000;
/** Before it, a note that can't be made keeps the window open. */
const LAST = 4;

let latest: EarlyWords | undefined;
/** For what never opened. They go into the next note. */
let homeless = '';
/** For the note of this window, until it is known whether that is a new one. */
let forOwnNote: EarlyWords | undefined;

/** What the user types between the wish for a new note, todo or panel and the moment it stands. */
export class EarlyWords {
  private readonly field: HiddenField;
  private noteId?: NoteId;
  private isLeft = false;
  private whenLeft?: () => void;
  private stopWatching?: () => void;
  /** What was typed in the window in which the user was before. */
  private former = '';
  private isFormerComing = false;
  private isComposing = false;
  private receive?: () => void;
  private isReceived = false;
  /** Ends their part in the saves of the page. */
  private settle = () => {};
  /** The note for which another window is still to ask. */
  private unclaimed?: NoteId;

  constructor(area?: HTMLTextAreaElement) {
    this.field = openHiddenField(homeless, area);
    homeless = '';
    latest?.leave();
    latest = this;
    this.field.area.addEventListener('compositionupdate', () => {
      this.isComposing = true;
    });
    this.field.area.addEventListener('compositionend', () => {
      this.isComposing = false;
      this.handOver();
    });
    this.joinSaves();
  }

  /** The note is made and shown, and its editor is on the way. */
  belongTo(noteId: NoteId): void {
    this.stayWith(noteId);
    if (this.isLeft) return;
    this.stopWatching = useStore.subscribe(({ selectedNoteId, currentView }) => {
      if (selectedNoteId !== noteId || currentView !== 'notes') this.leave();
    });
  }

  /** The same in the window of a single note. */
  stayWith(noteId: NoteId): void {
    this.noteId = noteId;
    this.whenLeft = () => this.giveTo(() => saveWords(noteId, this.take()));
    if (this.isLeft) this.whenLeft();
  }

  /**
   * Another window is about to take the keyboard, and asks for the words by this name. Otherwise they go into their note, or
   * into the next one.
   */
  async belongElsewhere(place: string, noteId?: NoteId): Promise<void> {
    const { area, giveFocusBack } = this.field;
    const comeBack = () => {
      if (document.activeElement === document.body) giveFocusBack();
    };
    const typing = new Promise<string>((resolve) => {
      this.whenLeft = () => {
        if (this.isReceived) return;
        // In a window that is just losing it, a wish for the focus would bring the window back.
        if (!document.hasFocus()) addEventListener('focus', comeBack, { once: true });
        // Otherwise it is on its way to what the user has chosen, such as the next new note.
        else if (this.isAwaited()) giveFocusBack();
        this.giveTo(() => resolve(this.take()));
      };
    });
    if (this.isLeft || !this.isAwaited() || !document.hasFocus()) this.leave();
    // In a moment it is clear whether the whole window has lost the keyboard.
    area.addEventListener('blur', () => setTimeout(() => this.leave()));
    setTimeout(() => this.leave(), LONGEST_WAIT_MS);
    this.unclaimed = noteId;
    const isClaimed = await offerWords(place, typing);
    this.unclaimed = undefined;
    if (!isClaimed) keepWords(await typing, noteId);
  }

  /** What was typed for this place in another window comes first. Without being sure of it, nobody waits for that. */
  async follow(place: string, { isSure = false } = {}): Promise<void> {
    this.isFormerComing = isSure;
    const typed = claimWords(place).then(({ words }) => {
      this.isFormerComing = true;
      return words;
    });
    this.former = await Promise.race([typed, pause(LONGEST_WAIT_MS).then(() => '')]);
    this.isFormerComing = false;
    if (this.isReceived) homeless += this.take();
    else this.handOver();
  }

  /** There will be no note, or no window for it. */
  giveUp(noteId?: NoteId): void {
    const isAwaited = this.isAwaited();
    keepWords(this.take(), noteId);
    this.settle();
    if (isAwaited) this.field.giveFocusBack();
  }

  isMeantFor(noteId: NoteId): boolean {
    return this.noteId === noteId;
  }

  /** Whether the user is typing them. */
  isAwaited(): boolean {
    return document.activeElement === this.field.area;
  }

  isEmpty(): boolean {
    return this.former + this.field.area.value === '';
  }

  /** Gives the editor the focus and the words. */
  welcome({ focus, write }: Writer): void {
    if (this.isReceived) focus();
    this.giveTo(() => {
      focus();
      const words = this.take();
      if (words !== '') write(words);
    });
  }

  private take(): string {
    const { area } = this.field;
    const text = this.former + area.value;
    this.former = '';
    area.value = '';
    area.remove();
    this.stopWatching?.();
    return text;
  }

  /** The user has gone on elsewhere, such as in the next new note: no editor will ask for them. */
  private leave(): void {
    this.isLeft = true;
    this.whenLeft?.();
  }

  private giveTo(receive: () => void): void {
    this.receive = receive;
    this.handOver();
  }

  /** Not before they are whole: those from the other window have come, and the input method has finished its word. */
  private handOver(): void {
    if (!this.receive || this.isReceived || this.isFormerComing || this.isComposing) return;
    this.isReceived = true;
    this.receive();
    this.settle();
  }

  /** When the window closes, nobody may come for them any more. */
  private joinSaves(): void {
    const isSettled = new Promise<void>((resolve) => {
      this.settle = resolve;
    });
    const leave = registerEditorFlush(({ reason }) => {
      if (reason !== 'close' || (this.isEmpty() && !this.isFormerComing)) return;
      trackPendingSave(crypto.randomUUID(), isSettled);
      if (this.unclaimed !== undefined) this.stayWith(this.unclaimed);
      this.leave();
    }, LAST);
    void isSettled.then(leave);
  }
}

/** For the editor of an empty note: gives it the focus and the words that were typed for it. */
export function welcomeWriter(noteId: NoteId, writer: Writer): void {
  if (latest?.isMeantFor(noteId)) latest.welcome(writer);
  // Otherwise the user is writing the next note already.
  else if (!latest?.isAwaited()) writer.focus();
}

/** For the page of a note window. If the note is new, the user types for it in the first field, and before in another window. */
export function expectEarlyWords(noteId: NoteId, firstField?: HTMLTextAreaElement): void {
  forOwnNote = new EarlyWords(firstField);
  void forOwnNote.follow(placeOf(noteId));
}

/** Then the note of this window is known. */
export function settleEarlyWords(noteId: NoteId, isNew: boolean): void {
  if (isNew) forOwnNote?.stayWith(noteId);
  else forOwnNote?.giveUp();
  forOwnNote = undefined;
}

/** How windows name a new note to each other. */
export function placeOf(noteId: NoteId): string {
  return `note-${noteId}`;
}

function keepWords(words: string, noteId: NoteId | undefined): void {
  if (noteId === undefined) homeless += words;
  else saveWords(noteId, words);
}

function saveWords(noteId: NoteId, typed: string): void {
  if (typed === '') return;
  const isSource = useStore.getState().editorMode === 'markdown';
  const content = isSource ? typed : typed.replaceAll('\n', '\n\n');
  // The note was empty when they were typed.
  const text = new UnsavedText({ noteId, base: new TextBase(''), buildUpdates: () => ({ content }) });
  backgroundSaves.save(text, mainNoteWindow).catch((error) => notifyError(errorMessage(error)));
}
