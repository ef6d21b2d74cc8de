interface Field {
  readonly value: string;
  readonly isQuoted: boolean;
  /** Where the comma or line feed behind it stands. */
  readonly end: number;
}

/** Quoted fields are taken exactly, with their commas and line breaks; others are trimmed. Blank lines are left out. */
export function readCsvRecords(text: string): string[][] {
  const records: string[][] = [];
  let fields: string[] = [];
  for (let at = 0; at <= text.length; ) {
    const { value, isQuoted, end } = readField(text, at);
    fields.push(value);
    at = end + 1;
    if (text[end] === ',') continue;
    if (fields.length > 1 || isQuoted || value !== '') records.push(fields);
    fields = [];
  }
  return records;
}

function readField(text: string, start: number): Field {
  const bareEnd = findSeparator(text, start);
  const bare = text.slice(start, bareEnd).trim();
  if (!bare.startsWith('"')) return { value: bare, isQuoted: false, end: bareEnd };

  const opening = text.indexOf('"', start);
  const closing = findClosingQuote(text, opening);
  const end = findSeparator(text, closing);
  const quoted = text.slice(opening + 1, closing).replaceAll('""', '"');
  return { value: quoted + text.slice(closing + 1, end).trimEnd(), isQuoted: true, end };
}

function findSeparator(text: string, start: number): number {
  let at = start;
  while (at < text.length && text[at] !== ',' && text[at] !== '\n') at++;
  return at;
}

function findClosingQuote(text: string, opening: number): number {
  let at = text.indexOf('"', opening + 1);
  while (at >= 0 && text[at + 1] === '"') at = text.indexOf('"', at + 2);
  // All the rest of the file would end up in one field.
  if (at < 0) throw new Error(`第 ${text.slice(0, opening).split('\n').length} 行的引号没有闭合`);
  return at;
}
