import type { TiptapEditorHTMLElement } from '@tiptap/core';
import { Selection } from '@tiptap/pm/state';
import { focusCanvas } from '../../whiteboard/panels/componentParts';
import { findContainer, findSurface, isSource } from '../navigator/surface';

/** Leads from the title into the text of the same note, with the caret at its beginning, or onto its whiteboard. */
export function enterText(title: HTMLElement): void {
  const container = findContainer(title.closest<HTMLElement>('[data-zezar-note-editor]'));
  const surface = findSurface(container);
  if (!surface) focusCanvas(container);
  else if (isSource(surface)) {
    surface.setSelectionRange(0, 0);
    surface.scrollTop = 0;
    surface.focus();
  } else {
    const { editor }: TiptapEditorHTMLElement = surface;
    if (!editor) return;
    const { tr, doc } = editor.state;
    editor.view.dispatch(tr.setSelection(Selection.atStart(doc)).scrollIntoView());
    editor.view.focus(); // At once. The command waits for the next frame, and quick keys would stay in the title.
  }
}
