/**
 * Cuts a Mermaid style statement into its head and its declarations, drops the declarations that
 * match a pattern below and joins the rest with commas.
 */
const STYLE_STATEMENT = /^(\s*(?:style|classDef|linkStyle)\s+\S+)\s+(.+)$/i;
const UNSAFE = [
  /[()]/,
  /gradient|drop-shadow|filter\s*:/i,
  /(?:url|var|calc|attr)\b/i,
  /^(?:box-shadow|text-shadow|backdrop-filter|transform|animation|transition)\s*:/i,
];

/** Keeps the declarations that the renderer can take; a statement without any becomes "". Other lines stay. */
export function sanitizeStyleStatement(line: string): string {
  const [, start, declarations] = STYLE_STATEMENT.exec(line) ?? [];
  if (!declarations) return line;
  const safe = splitDeclarations(declarations).filter(
    (declaration) => declaration !== '' && !UNSAFE.some((pattern) => pattern.test(declaration)),
  );
  return safe.length > 0 ? `${start} ${safe.join(',')}` : '';
}

/** At the commas outside brackets. */
function splitDeclarations(list: string): string[] {
  const parts = [''];
  let depth = 0;
  // Commas in brackets don't split, so `style A fill:rgb(1,2,3),color:#fff` gives two
  // declarations; the first is dropped whole for its brackets, which leaves `style A color:#fff`.
  for (const character of list) {
    if ('([{'.includes(character)) depth += 1;
    // Without the floor at 0, a stray closing bracket would keep later commas from splitting.
    if (')]}'.includes(character)) depth = Math.max(0, depth - 1);
    if (character === ',' && depth === 0) parts.push('');
    else parts[parts.length - 1] += character;
  }
  return parts.map((part) => part.trim());
}
