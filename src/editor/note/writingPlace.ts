import type { TiptapEditorHTMLElement } from '@tiptap/core';
import { type RefObject, useEffect } from 'react';
import type { PageNote } from '../../../common/types/notes/note';
import { useStandaloneStore } from '../../store/useStandaloneStore';
import { useStore } from '../../store/useStore';
import { isTypingAhead } from '../../ui/latePanel/EarlyWords';
import { closePopups } from '../../utils/dom/closePopups';
import { focusView } from '../../utils/dom/focusView';
import { isInSight, isText } from '../../utils/dom/leftText';
import { giveKeyboard } from '../../utils/dom/rememberFocus';
import { readStored, writeStored } from '../../utils/pageStorage';
import { type Writer, welcomeWriter } from './earlyNoteWords';

type NoteId = PageNote['id'];

/** In the title or in the text. */
interface WritingPlace {
  readonly noteId: NoteId;
  readonly isTitle: boolean;
  /** As the field counts. */
  readonly caret: number;
}

/** From one window to the next. */
const HANDED_OVER = 'zezar-writing-place';
const AT_END = Number.MAX_SAFE_INTEGER;

/** Where the user goes on writing as soon as the note is shown. */
let awaited: WritingPlace | undefined;
let isNewWindow = true;

/** Who writes in a note and looks at another view meanwhile finds the caret where it was. */
export function useWritingPlace(editor: RefObject<HTMLElement | null>, noteId: NoteId | undefined): void {
  useEffect(() => {
    if (noteId === undefined) return;
    if (awaited?.noteId !== noteId) awaited = undefined;
    return useStore.subscribe((now, before) => {
      const isLeft = now.currentView !== before.currentView || now.noteTrashOpen !== before.noteTrashOpen;
      // A place that waits behind the text's preview stays.
      if (isLeft) awaited = findWriting(noteId, editor.current) ?? awaited;
    });
  }, [editor, noteId]);
}

/** For a text that is about to make room for its own preview. */
export function keepWritingPlace(noteId: NoteId, editor: HTMLElement | null): void {
  awaited = findWriting(noteId, editor);
}

/** For a text that is about to come back from behind its preview. Another note may have been shown there meanwhile. */
export function writeOnAfterPreview(noteId: NoteId): void {
  if (awaited?.noteId !== noteId) awaited = { noteId, isTitle: false, caret: AT_END };
}

/** For a note that is about to be shown, and opened to be written in. */
export function writeOnIn(noteId: NoteId): void {
  closePopups(); // The menu that has asked for it may wait for the outcome.
  focusView(); // It has given the keyboard back, perhaps to the search that has found the note.
  awaited = { noteId, isTitle: false, caret: AT_END };
}

/** For a note that is about to open in a window of its own. */
export function handOverWriting(noteId: NoteId): void {
  const isShown = useStore.getState().selectedNoteId === noteId;
  const editor = isShown ? document.querySelector('[data-zezar-note-editor]') : null;
  writeStored(HANDED_OVER, findWriting(noteId, editor) ?? null);
}

/**
 * For a title or a text that has just appeared. Who writes elsewhere by now stays there. What was typed before a new window was drawn
 * goes where the caret is.
 */
export function resumeWriting(
  noteId: NoteId,
  { field, write }: { readonly field: HTMLElement; readonly write: Writer['write'] },
): void {
  if (isNewWindow && useStandaloneStore.getState().windowType === 'note') awaited = takeOver(noteId);
  isNewWindow = false;
  if (awaited?.noteId !== noteId || awaited.isTitle !== field instanceof HTMLInputElement) return;
  const { caret } = awaited;
  awaited = undefined;
  const present = document.activeElement;
  if (isText(present) && isInSight(present) && !isTypingAhead()) return;
  const focus = () => {
    const { editor }: TiptapEditorHTMLElement = field;
    if (editor) editor.commands.setTextSelection(caret);
    else if (isPlainField(field)) field.setSelectionRange(caret, caret);
    giveKeyboard(field);
  };
  welcomeWriter(noteId, { field, focus, write });
}

function findWriting(noteId: NoteId, place: Element | null): WritingPlace | undefined {
  const field = document.activeElement;
  if (!(field instanceof HTMLElement && isText(field) && place?.contains(field))) return undefined;
  const { editor }: TiptapEditorHTMLElement = field;
  const caret = editor ? editor.state.selection.head : isPlainField(field) ? field.selectionEnd : null;
  return caret === null ? undefined : { noteId, isTitle: field instanceof HTMLInputElement, caret };
}

function takeOver(noteId: NoteId): WritingPlace {
  const place = readStored(HANDED_OVER) as Partial<WritingPlace> | null;
  writeStored(HANDED_OVER, null);
  const isHere = place?.noteId === noteId;
  return { noteId, isTitle: false, caret: 0, ...(isHere && place) };
}

function isPlainField(field: Element): field is HTMLInputElement | HTMLTextAreaElement {
  return field instanceof HTMLInputElement || field instanceof HTMLTextAreaElement;
}
