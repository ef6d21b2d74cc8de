import { jsonOrNothing } from './jsonOrNothing';

/** Also around quotes that nobody has escaped, as in `"关于"AI""` and `'It's'`. Those at the ends of `"AI"和"BI"` belong to its words. */
const QUOTED = /^(["'])(\1.+|.+\1|(?:(?!\1).|(?<=\w)'(?=\w))*)\1$/;

/** A value of YAML without the quotes around it. Those of `关于"AI"` are its own. */
export function unquote(text: string): string {
  const value = text.trim();
  // Between double quotes, YAML knows the escapes of JSON. Who has written "C:\new" doesn't.
  const read = /^"(?![a-z]:\\[^\\])/i.test(value) ? jsonOrNothing(value) : undefined;
  if (typeof read === 'string') return read;
  if (/^'(?:[^']|'')*'$/.test(value)) return value.slice(1, -1).replaceAll("''", "'");
  return QUOTED.exec(value)?.[2] ?? value;
}
