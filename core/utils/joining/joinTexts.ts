import { joinLists } from './joinFields';
import { alignTables } from './lines/alignTables';
import { countItems } from './lines/countItems';
import { type JoinedLine, joinContents } from './lines/joinContents';
import { type NamedLine, type NamedTexts, nameLines } from './lines/nameLines';
import { placeBlanks } from './lines/placeBlanks';
import { placeLines } from './lines/placeLines';
import { type Content, followsNumber, readLines, type WrittenLine, writeLines } from './lines/readLines';
import type { States } from './states';

/**
 * Joins two changes of a text line by line. Where both have given the same line other words it holds both, each whole, and what
 * one side has changed outlives its deletion by the other.
 */
export function joinTexts({ base = '', earlier, later }: States<string>): string {
  if (earlier === base || earlier === later) return later;
  if (later === base) return earlier;
  const texts = nameTexts({ base, earlier, later });
  const joined = placeLines(joinLines(texts), texts);
  const blanks = placeBlanks(
    joined.map(({ id }) => id),
    texts,
  );
  const lines: WrittenLine[] = [];
  for (const [index, { id, parent, indent, contents }] of joined.entries()) {
    for (const [version, content] of contents.entries()) {
      const number = followsNumber(content.marker) ? '1' : '';
      lines.push({ id, parent, indent, number, content, blanks: (version === 0 && blanks[index]) || '' });
    }
  }
  return writeLines(countItems(lines, texts));
}

/** Whether both have made something else of the same line. */
export function changeSameLine({ base = '', earlier, later }: States<string>): boolean {
  return joinLines(nameTexts({ base, earlier, later })).some(({ isContested }) => isContested);
}

function nameTexts({ base, earlier, later }: Required<States<string>>): NamedTexts {
  return nameLines(
    alignTables({ base: readLines(base), earlier: readLines(earlier), later: readLines(later) }),
  );
}

function joinLines({ base, earlier, later }: NamedTexts): JoinedLine[] {
  const toEntry = ({ id, content }: NamedLine): JoinedLine => ({ id, contents: [content] });
  const known = base.map(toEntry);
  // Most lines are unchanged, and comparing a record with itself takes no time.
  const shareEntries = (lines: readonly NamedLine[]) =>
    lines.map((line) => {
      const entry = typeof line.id === 'number' ? known[line.id] : undefined;
      return entry && isSameContent(entry.contents[0], line.content) ? entry : toEntry(line);
    });
  const entries = { base: known, earlier: shareEntries(earlier), later: shareEntries(later) };
  return joinLists<JoinedLine>(entries, ({ id }) => id, joinContents);
}

function isSameContent(first: Content | undefined, { marker, box, words }: Content): boolean {
  return first?.words === words && first.marker === marker && first.box === box;
}
