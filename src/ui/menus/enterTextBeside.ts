import type { TiptapEditorHTMLElement } from '@tiptap/core';
import { flushSync } from 'react-dom';
import { positionAt } from '../../markdown/paste/caretAt';

const BACKDROP = '.MuiPopover-root > .MuiBackdrop-root';
/** An open menu covers the page with them. */
const COVERS = `${BACKDROP}, .MuiPopover-root`;
/** The room below a rich text, where a press leads to its end. */
const ROOM_BELOW = '.wysiwyg-editor-end';
const TEXTS = 'input:read-write, textarea:read-write, [contenteditable="true"]';

/** A click beside a menu closes it. When it meets a text, it also puts the caret there, as it would without the menu. */
export function enterTextBeside(): void {
  const clicked = (event: MouseEvent) => {
    const { target, isTrusted, clientX, clientY } = event;
    if (!isTrusted || !(target instanceof Element && target.matches(BACKDROP))) return;
    const hit = document.elementsFromPoint(clientX, clientY);
    const beneath = hit.findIndex((element) => !element.matches(COVERS));
    const text = hit[beneath]?.closest<HTMLElement>(`${TEXTS}, ${ROOM_BELOW}`);
    if (!text) return;
    event.stopImmediatePropagation();
    const covers = hit.slice(0, beneath) as HTMLElement[];
    for (const cover of covers) {
      if (cover.matches(BACKDROP)) flushSync(() => cover.click());
    }
    for (const cover of covers) cover.style.pointerEvents = 'none';
    putCaret(text, event);
    for (const cover of covers) cover.style.pointerEvents = '';
  };
  window.addEventListener('click', clicked, true);
}

function putCaret(text: HTMLElement, { clientX: left, clientY: top }: MouseEvent): void {
  if (text.matches(ROOM_BELOW)) {
    text.dispatchEvent(new MouseEvent('mousedown', { bubbles: true, cancelable: true }));
    return;
  }
  const { editor }: TiptapEditorHTMLElement = text;
  if (editor) {
    const place = editor.view.posAtCoords({ left, top });
    if (place) editor.commands.setTextSelection(place.pos);
    editor.view.focus();
    return;
  }
  text.focus({ preventScroll: true });
  if (!(text instanceof HTMLInputElement || text instanceof HTMLTextAreaElement)) return;
  const position = positionAt(text, left, top);
  if (position !== undefined) text.setSelectionRange(position, position);
}
