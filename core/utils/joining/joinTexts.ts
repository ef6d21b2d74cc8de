import { alignTables } from './lines/alignTables';
import { countItems } from './lines/countItems';
import { joinLines } from './lines/joinLines';
import { leaveOut } from './lines/leaveOut';
import type { Texts } from './lines/line';
import { matchTexts } from './lines/matchTexts';
import { NUMBER } from './lines/numbers';
import { placeBlanks } from './lines/placeBlanks';
import { placeLines } from './lines/placeLines';
import { readLines } from './lines/readLines';
import { recogniseHeadings } from './lines/recogniseHeadings';
import { type WrittenLine, writeLines } from './lines/writeLines';
import { mapStates, type States } from './states';

/**
 * Joins two changes of a text line by line. Where both have given the same line other words it holds both, each whole, and what
 * one side has changed outlives its deletion by the other.
 */
export function joinTexts({ base = '', earlier, later }: States<string>): string {
  if (earlier === base || earlier === later) return later;
  if (later === base) return earlier;
  const { texts: changed, leftOut, putBack } = leaveOut({ base, earlier, later });
  const texts = nameTexts(changed, leftOut);
  const joined = placeLines(joinLines(texts), texts);
  const blanks = placeBlanks(
    joined.map(({ id }) => id),
    texts,
  );
  const lines: WrittenLine[] = [];
  for (const [index, { id, parent, indent, contents }] of joined.entries()) {
    for (const [version, content] of contents.entries()) {
      const number = content.marker.includes(NUMBER) ? '1' : '';
      lines.push({ id, parent, indent, number, content, blanks: (version === 0 && blanks[index]) || '' });
    }
  }
  return putBack(writeLines(countItems(lines, texts)));
}

/** Whether both have made something else of the same line. */
export function changeSameLine({ base = '', earlier, later }: States<string>): boolean {
  const { texts, leftOut } = leaveOut({ base, earlier, later });
  return joinLines(nameTexts(texts, leftOut)).some(({ isContested }) => isContested);
}

/** Old lines are called by their numbers in all three texts. */
function nameTexts(states: Required<States<string>>, leftOut: string): Texts {
  const texts = alignTables(mapStates(states, readLines));
  for (const side of ['earlier', 'later'] as const) {
    const matches = matchTexts(texts.base, recogniseHeadings(texts.base, texts[side], leftOut));
    for (const [index, line] of texts[side].entries()) line.id = matches.get(index) ?? `${side} ${index}`;
  }
  return texts;
}
