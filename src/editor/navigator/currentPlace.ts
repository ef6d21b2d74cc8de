import { findScrollElement } from '../wikiTargets/findScrollElement';
import { collapseWhitespace, firstLineExcerpt } from './excerpts';
import { findSurface, isSource, SEARCHABLE_BLOCK_SELECTOR } from './surface';

/** A block that is cut off by no more than this still counts as the first in sight. */
const CUT_OFF_PX = 8;

/** The beginning of what is selected in the note. Empty when nothing is. */
export function readSelectedText(container: HTMLElement): string {
  const surface = findSurface(container);
  if (!surface) return '';
  if (isSource(surface)) {
    return firstLineExcerpt(surface.value.slice(surface.selectionStart, surface.selectionEnd));
  }
  const selection = getSelection();
  return selection && surface.contains(selection.anchorNode) ? firstLineExcerpt(selection.toString()) : '';
}

/** The beginning of the caret's line in the source, otherwise of the first block in sight. */
export function readCurrentPlace(container: HTMLElement): string {
  const surface = findSurface(container);
  if (!surface) return '';
  if (isSource(surface)) {
    const { value, selectionStart } = surface;
    return firstLineExcerpt(value.slice(value.slice(0, selectionStart).lastIndexOf('\n') + 1));
  }
  const viewTop = (findScrollElement(container) ?? surface).getBoundingClientRect().top;
  const blocks = [...surface.querySelectorAll(SEARCHABLE_BLOCK_SELECTOR)]
    .map((block) => ({
      text: collapseWhitespace(block.textContent),
      depth: block.getBoundingClientRect().top - viewTop,
    }))
    .filter(({ text }) => text !== '');
  const [nearest = blocks[0]] = blocks
    .filter(({ depth }) => depth >= -CUT_OFF_PX)
    .sort((one, other) => Math.abs(one.depth) - Math.abs(other.depth));
  return firstLineExcerpt(nearest?.text ?? '');
}
