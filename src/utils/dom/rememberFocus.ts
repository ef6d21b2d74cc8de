import type { TiptapEditorHTMLElement } from '@tiptap/core';
import { focusView } from './focusView';

/** Elements that have the focus for a moment, and who had it before. */
const borrowers = new WeakMap<Element, () => void>();

/** For a panel that is about to take the focus. Answers how to give it back, with the caret in its place. */
export function rememberFocus(): () => void {
  const element = document.activeElement;
  const giveFartherBack = element && borrowers.get(element);
  if (giveFartherBack) return giveFartherBack;
  return () => {
    if (!(element instanceof HTMLElement)) return;
    if (!element.isConnected) {
      focusView();
      return;
    }
    const { editor }: TiptapEditorHTMLElement = element;
    // The browser would put the caret at the start of a rich text, and a quick key would come before its editor mends that.
    if (editor) editor.view.focus();
    else element.focus({ preventScroll: true });
  };
}

/** Whoever takes the focus from this element gives it back to what has it now. Answers how to do so. */
export function borrowFocus(element: HTMLElement): () => void {
  const giveBack = rememberFocus();
  element.focus({ preventScroll: true });
  borrowers.set(element, giveBack);
  element.focus = giveBack; // Dialogs remember the element itself.
  return giveBack;
}
