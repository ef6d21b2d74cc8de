/**
 * The pattern for the target of a Markdown link: no ")" and none of `without`. It holds no "](" either. One that is
 * never closed so ends at the next link, and thousands of them don't each make a search to the end of the note.
 */
export function linkTarget(without = ''): string {
  const letters = String.raw`[^)\]${without}]*`;
  return String.raw`(?=[^)${without}])${letters}(?:\](?!\()${letters})*`;
}
