import type { TiptapEditorHTMLElement } from '@tiptap/core';
import { bookmarkAtSelection } from '../../richtext/menus/context/bookmarkAtSelection';
import { findScrollElement } from '../wikiTargets/findScrollElement';
import { type BookmarkDraft, firstLineExcerpt, selectedPlace } from './excerpts';
import { findSurface, isSource, SEARCHABLE_BLOCK_SELECTOR } from './surface';

/** A block that is cut off by no more than this still counts as the first in sight. */
const CUT_OFF_PX = 8;

/** What is selected in the note, or nothing. */
export function readSelectedPlace(container: HTMLElement): BookmarkDraft | null {
  const surface = findSurface(container);
  if (!surface) return null;
  if (isSource(surface)) {
    return selectedPlace(surface.value, surface.selectionStart, surface.selectionEnd);
  }
  // A field that has the keyboard takes the page's selection, but not the editor's own.
  const { editor }: TiptapEditorHTMLElement = surface;
  if (editor) return editor.state.selection.empty ? null : bookmarkAtSelection(editor.state);
  const selection = getSelection();
  return selection && surface.contains(selection.anchorNode)
    ? toPlace(firstLineExcerpt(selection.toString()))
    : null;
}

/** The beginning of the caret's line in the source, otherwise of the first block in sight. */
export function readCurrentPlace(container: HTMLElement): BookmarkDraft | null {
  const surface = findSurface(container);
  if (!surface) return null;
  if (isSource(surface)) {
    const { value, selectionStart } = surface;
    return toPlace(firstLineExcerpt(value.slice(value.slice(0, selectionStart).lastIndexOf('\n') + 1)));
  }
  const viewTop = (findScrollElement(container) ?? surface).getBoundingClientRect().top;
  const blocks = [...surface.querySelectorAll(SEARCHABLE_BLOCK_SELECTOR)]
    .map((block) => ({
      text: firstLineExcerpt(block.textContent),
      depth: block.getBoundingClientRect().top - viewTop,
    }))
    .filter(({ text }) => text !== '');
  const [nearest = blocks[0]] = blocks
    .filter(({ depth }) => depth >= -CUT_OFF_PX)
    .sort((one, other) => Math.abs(one.depth) - Math.abs(other.depth));
  return toPlace(nearest?.text ?? '');
}

const toPlace = (text: string) => (text ? { label: text, anchorText: text } : null);
