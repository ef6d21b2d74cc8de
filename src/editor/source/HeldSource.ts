/*
 * Decides whether a text from outside goes straight into the Markdown source or waits for the
 * user. The note's editing calls the handlers registered in `mount`, and a text that must wait is
 * kept as `pendingRemote`, which a banner can show and the text area checks through `isHeldBack`.
 * The user then either applies it or ignores it, and both ways clear it before they edit the note.
 */
import { createStore } from 'zustand/vanilla';
import { saveBeforeReplacing } from '../../richtext/editor/saveBeforeReplacing';
import type { NoteEditing } from '../note/NoteEditing';

/** Holds back a text from outside that would replace what the user is writing in the source, and has the user decide. */
export class HeldSource {
  readonly store = createStore<{ readonly pendingRemote: string | null }>(() => ({ pendingRemote: null }));
  /** Since the user last came from another window, where they may have written the newer text themselves. */
  private isBeingWritten = false;

  constructor(
    private readonly editing: NoteEditing,
    private readonly getArea: () => HTMLTextAreaElement | null,
  ) {}

  /** Answers what to do before the source goes. */
  mount(): () => void {
    const { noteId } = this.editing.store.getState();
    if (noteId === null) return () => undefined;
    const endTyping = this.editing.followTyping({
      noteId,
      handOver: () => undefined,
      renameLinks: () => undefined,
      holdBack: this.holdBack,
      makeWay: this.noteLeaving,
      letThrough: (content) => {
        if (this.isHeldBack(content)) this.store.setState({ pendingRemote: null });
      },
      readText: () => (this.store.getState().pendingRemote === null ? undefined : this.getArea()?.value),
    });
    window.addEventListener('blur', this.noteLeaving);
    return () => {
      endTyping();
      window.removeEventListener('blur', this.noteLeaving);
    };
  }

  noteTyping(): void {
    this.isBeingWritten = true;
  }

  isHeldBack(content: string): boolean {
    return this.store.getState().pendingRemote === content;
  }

  readonly applyRemote = async (): Promise<void> => {
    if (!(await saveBeforeReplacing())) return;
    // Read after the wait, since the held text may have been replaced or let through in the
    // meantime.
    const { pendingRemote } = this.store.getState();
    if (pendingRemote === null) return;
    this.isBeingWritten = false;
    // Must be cleared before the edit: the text area skips a content that is still held back, so
    // the applied text would not appear.
    this.store.setState({ pendingRemote: null });
    this.editing.noteShown(pendingRemote);
    this.editing.edit({ content: pendingRemote });
  };

  readonly ignoreRemote = (): void => {
    const shown = this.getArea()?.value;
    this.store.setState({ pendingRemote: null });
    this.editing.ignoreOffered();
    if (shown !== undefined) this.editing.edit({ content: shown });
  };

  private readonly holdBack = (content: string): void => {
    const area = this.getArea();
    const isWriting = this.isBeingWritten && document.activeElement === area;
    // With "ab" typed and focused, an incoming "a" is held, while an incoming "ab" clears what was
    // held.
    this.store.setState({ pendingRemote: isWriting && area?.value !== content ? content : null });
  };

  private readonly noteLeaving = (): void => {
    this.isBeingWritten = false;
  };
}
