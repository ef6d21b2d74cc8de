/** From here on the fonts that come with the program take minutes, and the system's moments. */
export const ENDLESS_LINE = 200_000;
export const QUICK_FONT = 'sans-serif';

/**
 * Shows a text with a line of several hundred thousand characters in the system's font. With one that a page brings along, the
 * browser takes minutes over it: it sets aside room for the whole line at each change between Latin and Chinese.
 */
export function chooseQuickFont(area: HTMLTextAreaElement, text: string): void {
  const isLong = text.length > ENDLESS_LINE && text.split('\n').some((line) => line.length > ENDLESS_LINE);
  area.style.fontFamily = isLong ? QUICK_FONT : '';
}
