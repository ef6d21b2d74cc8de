/** A picture of this many characters in base64 is worth a smaller copy. */
export const BIG_PHOTO_CHARS = 700_000;

/** Tells one big picture of a conversation from the others, by its base64 text, without sending all of it. */
export function photoKey(base64: string): string {
  const middle = base64.length >> 1;
  return `${base64.length} ${base64.slice(middle, middle + 64)}`;
}
