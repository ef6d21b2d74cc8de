/** Trimmed, and at most `max` UTF-16 units long. An emoji at the cut goes whole. */
export function trimmedText(text: string, max: number): string {
  return text
    .trim()
    .slice(0, max)
    .replace(/[\ud800-\udbff]$/, '');
}
