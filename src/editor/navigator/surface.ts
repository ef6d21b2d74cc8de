import { isInSight, isText } from '../../utils/dom/leftText';
import { giveKeyboard } from '../../utils/dom/rememberFocus';

/** Where the text of a note is to be seen: as source in a text area, or drawn by the rich-text editor or the preview. */
export type Surface = HTMLTextAreaElement | HTMLElement;

export const SEARCHABLE_BLOCK_SELECTOR = 'p, li, h1, h2, h3, h4, h5, h6, blockquote, pre, td';

/** What holds the editor of the note. */
export function findContainer(given?: HTMLElement | null): HTMLElement {
  if (given && given !== document.body) return given;
  return (
    document.querySelector<HTMLElement>('[data-zezar-note-editor="true"]') ??
    document.querySelector<HTMLElement>('.ProseMirror') ??
    document.body
  );
}

/** Where source and preview stand side by side, it is the source. */
export function findSurface(container: HTMLElement): Surface | undefined {
  if (container.matches('.ProseMirror')) return container;
  const source = [...container.querySelectorAll('textarea')].find(
    // The rich text has fields of its own, for formulas.
    (area) => !area.closest('.ProseMirror, textarea[aria-hidden]') && area.offsetParent !== null,
  );
  return source ?? container.querySelector<HTMLElement>('.ProseMirror, .markdown-preview') ?? undefined;
}

export function isSource(surface: Surface): surface is HTMLTextAreaElement {
  return surface instanceof HTMLTextAreaElement;
}

/** Gives the text the keyboard, with the caret where it is. In a preview nothing happens. */
export function enterSurface(surface: Surface | undefined): void {
  if (surface && isText(surface) && isInSight(surface)) giveKeyboard(surface);
}
