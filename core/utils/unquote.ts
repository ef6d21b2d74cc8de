import { jsonOrNothing } from './jsonOrNothing';

/** A value of YAML without the quotes around it. Those of `关于"AI"` are its own. */
export function unquote(text: string): string {
  const value = text.trim();
  // Between double quotes, YAML knows the escapes of JSON.
  const read = value.startsWith('"') ? jsonOrNothing(value) : undefined;
  if (typeof read === 'string') return read;
  if (/^'(?:[^']|'')*'$/.test(value)) return value.slice(1, -1).replaceAll("''", "'");
  return value.replace(/^"([^"]*)"$/, '$1');
}
