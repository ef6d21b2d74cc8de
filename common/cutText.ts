/** The first `max` UTF-16 units and "…" when the text is longer. An emoji at the cut goes whole. */
export function cutText(text: string, max: number): string {
  return text.length > max ? `${text.slice(0, max).replace(/[\ud800-\udbff]$/, '')}…` : text;
}
