/** Decodes each run of escapes by itself, as a text may also hold percent signs that are none. */
export function undoPercentEscapes(text: string): string {
  return text.replace(/(?:%[0-9a-f]{2})+/gi, (escapes) => {
    try {
      return decodeURIComponent(escapes);
    } catch {
      return escapes; // No UTF-8.
    }
  });
}
