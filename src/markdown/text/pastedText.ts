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
