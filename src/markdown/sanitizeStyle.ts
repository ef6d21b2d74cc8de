const PROPERTIES = new Set([
  'background-color',
  'border-left-color',
  'color',
  'font-weight',
  'margin-bottom',
  // The columns of a table say so in its Markdown.
  'text-align',
]);
const UNSAFE = /(?:url|expression)\s*\(|javascript:/i;

/** The declarations of a style that text may bring along, or "". */
export function sanitizeStyle(styleText: string): string {
  return styleText
    .split(';')
    .map((declaration) => declaration.trim())
    .filter(isAllowed)
    .join('; ');
}

function isAllowed(declaration: string): boolean {
  const colon = declaration.indexOf(':');
  const property = declaration.slice(0, Math.max(colon, 0)).trim().toLowerCase();
  const value = declaration.slice(colon + 1).trim();
  return PROPERTIES.has(property) && value !== '' && !UNSAFE.test(value);
}
