/** The first `max` UTF-16 units and "…" when the text is longer. */
export function cutText(text: string, max: number): string {
  return text.length > max ? `${startOfText(text, max)}…` : text;
}

/** At most `max` UTF-16 units. An emoji at the cut goes whole: half of one can be neither stored nor linked. */
export function startOfText(text: string, max: number): string {
  return text.slice(0, max).replace(/[\ud800-\udbff]$/, '');
}

/** Of a text that somebody else may have written, where it is only shown: a page that draws all of it can stand still. */
export function inOneLine(text: string, max = 200): string {
  return cutText(
    startOfText(text, 10 * max)
      .replace(/\s+/g, ' ')
      .trim(),
    max,
  );
}
