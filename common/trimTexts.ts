/**
 * The record without the blanks that a pasted key or address brings along. Passwords stay out of it: they may begin or
 * end with a blank by right.
 */
export function trimTexts<Fields extends object>(fields: Fields): Fields {
  const texts = Object.entries(fields).flatMap(([name, value]) =>
    typeof value === 'string' ? [[name, value.trim()] as const] : [],
  );
  return { ...fields, ...Object.fromEntries(texts) };
}
