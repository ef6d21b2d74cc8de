import type { Piece } from 'word-extractor/lib/word-ole-extractor.js';
import { PiecedText } from '../../textUtils';
import { characterRuns } from './characterRuns';

/** [MS-DOC] sprmCIss: whether a text is raised or lowered. */
const POSITION = { code: 0x2a48, raised: 1 } as const;

/** The first halves of characters that take two places. Without a second one, they stand for the raised letters. */
const HALVES = { start: 0xd800, count: 0x400 } as const;
const SPACE = 0x20;
const RAISED = /((?:[\ud800-\udbff](?![\udc00-\udfff]))+)/;

/** Marks the raised letters and digits, but not those of East Asia. The text keeps its length. */
export function markRaised(pieces: readonly Piece[], main: Buffer, table: Buffer): void {
  const runs = [...characterRuns(main, table)].filter(({ properties }) =>
    properties.some(({ code, place }) => code === POSITION.code && main[place + 2] === POSITION.raised),
  );
  if (runs.length === 0) return;
  for (const piece of pieces) {
    const letters = Buffer.from(piece.text, 'utf16le');
    const toPlace = (filePos: number) =>
      Math.min(letters.length, Math.max(0, ((filePos - piece.startFilePos) / piece.bpc) * 2));
    for (const { start, end } of runs) {
      for (let place = toPlace(start); place < toPlace(end); place += 2) {
        const code = letters.readUInt16LE(place);
        if (code > SPACE && code < HALVES.count) letters.writeUInt16LE(HALVES.start + code, place);
      }
    }
    piece.text = letters.toString('utf16le');
  }
}

/** The text with the marks that a note knows. */
export function readRaised(text: string): string {
  const read = new PiecedText();
  text.split(RAISED).forEach((piece, index) => {
    const isRaised = index % 2 === 1;
    read.add(isRaised ? Array.from(piece, lower).join('') : piece, isRaised);
  });
  return String(read);
}

function lower(half: string): string {
  return String.fromCharCode(half.charCodeAt(0) - HALVES.start);
}
