/** At most `length` code units from the start, and no half of a character that takes two. */
export function cutText(text: string, length: number): string {
  const isSplit =
    /[\uD800-\uDBFF]/.test(text.charAt(length - 1)) && /[\uDC00-\uDFFF]/.test(text.charAt(length));
  return text.slice(0, isSplit ? length - 1 : length);
}

/** One line that ends in "..." when it had to be cut. */
export function truncateText(text: string | null | undefined, max = 32): string {
  const line = (text ?? '').replace(/\s+/g, ' ').trim();
  return line.length > max ? `${cutText(line, max)}...` : line;
}
