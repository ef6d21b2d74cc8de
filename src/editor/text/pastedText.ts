/** The first table in an HTML text. */
export const HTML_TABLE_PATTERN = /<table[\s\S]*?<\/table>/i;

/** The type, the parameters and the data. */
export const DATA_URL_PATTERN = /^data:([^;,]+)((?:;[^,]*)?),(.*)$/;

/** Line breaks stay. */
export function collapseSpaces(text: string): string {
  return text.replace(/[ \t]+/g, ' ');
}

/** The trimmed target, or nothing when following it would run a script. */
export function sanitizeLinkHref(href: string): string {
  // Browsers read a scheme without the blanks and control characters in it.
  const scheme = href.replace(/[^!-\uffff]/g, '');
  return /^(?:java|vb)script:/i.test(scheme) ? '' : href.trim();
}

/** The field takes over the inserted text first, so the caret has to wait for the next turn. */
export function setCaretAfterInsert(
  field: HTMLInputElement | HTMLTextAreaElement | null | undefined,
  start: number,
  length: number,
): void {
  if (!field) return;
  setTimeout(() => {
    field.setSelectionRange(start + length, start + length);
    field.focus();
  });
}
