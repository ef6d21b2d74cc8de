const LONG_LINE = 200_000;

/**
 * Shows a text with a line of several hundred thousand characters in the system's font. With one that a page brings along, the
 * browser takes minutes over it: it sets aside room for the whole line at each change between Latin and Chinese.
 */
export function chooseQuickFont(area: HTMLTextAreaElement, text: string): void {
  const isLong = text.length > LONG_LINE && text.split('\n').some((line) => line.length > LONG_LINE);
  area.style.fontFamily = isLong ? 'sans-serif' : '';
}
