import type { TiptapEditorHTMLElement } from '@tiptap/core';
import { focusView } from './focusView';
import { findLeftText, isInSight } from './leftText';

/** Elements that have the focus for a moment, and who had it before. */
const borrowers = new WeakMap<Element, () => void>();

/** Fields that go as soon as they have lost the focus, and how to open them anew. */
const reopeners = new WeakMap<Element, () => void>();
export const letReopen = (field: Element, reopen: () => void) => reopeners.set(field, reopen);

/**
 * For a panel that is about to take the focus. Answers how to give it back, with the caret in its place: to the text in which
 * the user was writing, also when they have pressed a button since.
 */
export function rememberFocus(present = document.activeElement): () => void {
  const giveFartherBack = present && borrowers.get(present);
  if (giveFartherBack) return giveFartherBack;
  const text = findLeftText(present);
  return () => {
    const isTextThere = text && (isInSight(text) || (!text.isConnected && reopeners.has(text)));
    const element = isTextThere ? text : present;
    if (element instanceof HTMLElement && !giveKeyboard(element)) focusView();
  };
}

let isGivingBack = false;
/** For a field that opens a list when the user enters it, and not when they have only pressed something beside it. */
export const isGivenBack = () => isGivingBack;

/** The caret is in its place then. Answers false when the element has gone for good. */
export function giveKeyboard(element: Element): boolean {
  const giveFartherBack = borrowers.get(element);
  const reopen = reopeners.get(element);
  const { editor }: TiptapEditorHTMLElement = element as HTMLElement;
  if (giveFartherBack) giveFartherBack();
  else if (!element.isConnected && reopen) reopen();
  else if (!element.isConnected) return false;
  // The browser would put the caret at the start of a rich text, and a quick key would come before its editor mends that.
  else if (editor) editor.view.focus();
  else if (element instanceof HTMLIFrameElement) focusFrame(element);
  else if (element instanceof HTMLElement) {
    isGivingBack = true;
    element.focus({ preventScroll: true });
    isGivingBack = false;
  }
  return true;
}

/**
 * Later, unless something else takes the focus in the same moment: a frame is a process of its own, and would keep the keys that
 * are pressed until it hears of that.
 */
function focusFrame(frame: HTMLIFrameElement): void {
  const present = document.activeElement ?? document.body;
  borrowers.set(present, () => giveKeyboard(frame));
  setTimeout(() => {
    borrowers.delete(present);
    const isFree = document.activeElement === present || document.activeElement === document.body;
    if (isFree) frame.focus({ preventScroll: true });
  });
}

/** Whoever takes the focus from this element gives it back to what has it now. Answers how to do so. */
export function borrowFocus(element: HTMLElement): () => void {
  // The first field of a new window has it from the start, and nobody had it before.
  const giveBack = document.activeElement === element ? focusEndOfText : rememberFocus();
  element.focus({ preventScroll: true });
  borrowers.set(element, giveBack);
  element.focus = giveBack; // Dialogs remember the element itself.
  return giveBack;
}

/** Of the text that the window shows, once there is one. */
function focusEndOfText(): void {
  const text = document.querySelector<HTMLElement>('main textarea, main [contenteditable="true"]');
  if (!text) {
    focusView();
    return;
  }
  const { editor }: TiptapEditorHTMLElement = text;
  editor?.commands.setTextSelection(editor.state.doc.content.size);
  if (text instanceof HTMLTextAreaElement) text.setSelectionRange(text.value.length, text.value.length);
  giveKeyboard(text);
}
