import type { Place } from '../../markdown/paste/place';
import { moveLines, STEP } from './moveLines';

/** Types two blanks, or moves the selected lines by as many, which stay selected. */
export function pressTab(
  area: HTMLTextAreaElement,
  isOut: boolean,
  replace: (place: Place, text: string) => void,
): void {
  const { value, selectionStart: start, selectionEnd: end, selectionDirection } = area;
  if (start === end && !isOut) {
    replace({ start, end }, STEP);
    return;
  }
  const { text, selection, ...lines } = moveLines(value, { start, end }, isOut);
  if (text === value.slice(lines.start, lines.end)) return;
  replace(lines, text);
  area.setSelectionRange(selection.start, selection.end, selectionDirection);
}
