import { resolveTextColor } from '../../../../common/markdown/colors';

/** That of an exported note. */
const HIGHLIGHT = '#fef08a';

/** Word processors don't know the element: some show it without its colour, and one drops the words. */
export function colorMark(mark: HTMLElement, color = ''): void {
  const shown = document.createElement('span');
  shown.style.backgroundColor = color ? resolveTextColor(color) : HIGHLIGHT;
  shown.append(...mark.childNodes);
  mark.append(shown);
}
