import { joinLists } from './joinFields';
import { alignTables } from './lines/alignTables';
import { countItems } from './lines/countItems';
import { type JoinedLine, joinContents } from './lines/joinContents';
import { type NamedLine, type NamedTexts, nameLines } from './lines/nameLines';
import { placeBlanks } from './lines/placeBlanks';
import { placeLines } from './lines/placeLines';
import { readLines, type WrittenLine, writeLines } from './lines/readLines';
import { mapStates, type States } from './states';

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
      const number = /^[.)]/.test(content.marker) ? '1' : '';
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

function joinLines(texts: NamedTexts): JoinedLine[] {
  const toEntries = (lines: readonly NamedLine[]) =>
    lines.map(({ id, content }) => ({ id, contents: [content] }));
  return joinLists<JoinedLine>(mapStates(texts, toEntries), ({ id }) => id, joinContents);
}
