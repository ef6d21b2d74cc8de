import type { TiptapEditorHTMLElement } from '@tiptap/core';
import { focusView } from './focusView';

/** For a panel that is about to take the focus. Answers how to give it back, with the caret in its place. */
export function rememberFocus(): () => void {
  const element = document.activeElement;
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
