/**
 * The pattern for the target of a Markdown link: no ")". It holds no "](" either. One that is never closed so ends at the
 * next link, and thousands of them don't each make a search to the end of the note.
 */
export function linkTarget(): string {
  return String.raw`(?=[^)])[^)\]]*(?:\](?!\()[^)\]]*)*`;
}

/** The same without blanks, but with pairs of brackets: copies of a file are called "a(1).png". */
export function bareTarget(): string {
  const letters = String.raw`[^()\]\s]*(?:\((?:[^()\]\s]*\))?[^()\]\s]*)*`;
  return String.raw`(?=[^)\s])${letters}(?:\](?!\()${letters})*`;
}
