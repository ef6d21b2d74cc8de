import type { Piece } from 'word-extractor/lib/word-ole-extractor.js';
import { type CharacterRun, changeRuns, characterRuns } from './characterRuns';
import { raise, readRaised } from './raisedLetters';

/** [MS-DOC] sprmCIss, sprmCFVanish and sprmCKul, each with a value of one byte. */
const [POSITION, HIDDEN, UNDERLINE] = [0x2a48, 0x083c, 0x2a3e];
const RAISED = 1;

/** What stands in one line. */
const LINE = /(?:\t|\P{Cc})+/gu;
/** Blanks with a line below them, where a word is to be filled in. */
const GAP = /^(?:[ \t\xa0\u3000]{3,}|\t+)$/;
/** Stands for a tab in one, since no text may change its length. */
const WIDE_GAP = '\ufde2';

/** Reads what only the looks of a text tell: that it is raised or hidden, or a place to fill in. */
export function markLooks(pieces: readonly Piece[], main: Buffer, table: Buffer): void {
  const runs = [...characterRuns(main, table)];
  const withValue = (wanted: number, isMeant: (value: number) => boolean) =>
    runs.filter(({ properties }) =>
      properties.some(({ code, place }) => code === wanted && isMeant(main[place + 2] ?? 0)),
    );
  changeRuns(
    pieces,
    withValue(POSITION, (value) => value === RAISED),
    raise,
  );
  // The library removes the zeros in the end.
  changeRuns(
    pieces,
    withValue(HIDDEN, (value) => value === 1),
    (text) => text.replace(/\P{Cc}/gu, (letter) => '\0'.repeat(letter.length)),
  );
  changeRuns(pieces, joinRuns(withValue(UNDERLINE, (value) => value > 0)), (text) =>
    text.replace(LINE, (words) =>
      GAP.test(words) ? words.replaceAll('\t', WIDE_GAP).replace(/\s/g, '_') : words,
    ),
  );
}

/** A heading with a line below it may have some of its words in bold letters, and blanks between them. */
function joinRuns(runs: readonly CharacterRun[]): CharacterRun[] {
  const joined: CharacterRun[] = [];
  for (const run of runs) {
    const last = joined.at(-1);
    if (last?.end === run.start) joined.splice(-1, 1, { ...last, end: run.end });
    else joined.push(run);
  }
  return joined;
}

/** The text with the marks that a note knows. */
export function readLooks(text: string): string {
  return readRaised(text).replaceAll(WIDE_GAP, '____');
}
