import type { EditorState } from '@tiptap/pm/state';
import type { EditorView } from '@tiptap/pm/view';

/**
 * Sets the browser's caret once more where it stands. In an empty line that was there before something came in above it, the
 * browser would write the next letter into that.
 */
export function renewCaret(view: EditorView, { doc }: EditorState): void {
  const { selection, doc: present } = view.state;
  if (present === doc || !selection.empty || selection.$head.parent.content.size > 0 || !view.hasFocus())
    return;
  const caret = view.dom.ownerDocument.getSelection();
  if (caret?.anchorNode) caret.collapse(caret.anchorNode, caret.anchorOffset);
}
