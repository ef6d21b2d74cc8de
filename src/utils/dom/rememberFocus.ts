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
  const giveBack = () => {
    const reopen = text && !text.isConnected && reopeners.get(text);
    if (reopen) return reopen();
    const element = text && isInSight(text) ? text : present;
    if (!(element instanceof HTMLElement)) return;
    if (!element.isConnected) {
      focusView();
      return;
    }
    const { editor }: TiptapEditorHTMLElement = element;
    // The browser would put the caret at the start of a rich text, and a quick key would come before its editor mends that.
    if (editor) editor.view.focus();
    else if (element instanceof HTMLIFrameElement) focusFrame(element, giveBack);
    else element.focus({ preventScroll: true });
  };
  return giveBack;
}

/**
 * Later, unless something else takes the focus in the same moment: a frame is a process of its own, and would keep the keys that
 * are pressed until it hears of that.
 */
function focusFrame(frame: HTMLIFrameElement, giveBack: () => void): void {
  const present = document.activeElement ?? document.body;
  borrowers.set(present, giveBack);
  setTimeout(() => {
    borrowers.delete(present);
    const isFree = document.activeElement === present || document.activeElement === document.body;
    if (isFree) frame.focus({ preventScroll: true });
  });
}

/** Whoever takes the focus from this element gives it back to what has it now. Answers how to do so. */
export function borrowFocus(element: HTMLElement): () => void {
  const giveBack = rememberFocus();
  element.focus({ preventScroll: true });
  borrowers.set(element, giveBack);
  element.focus = giveBack; // Dialogs remember the element itself.
  return giveBack;
}
