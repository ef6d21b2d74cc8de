import type { Piece } from 'word-extractor/lib/word-ole-extractor.js';
import { LENGTHS, startOfText } from './textLengths';

/** Each kind of notes has a sign of its own. No text may contain them, says Unicode. */
export const NOTE_SIGNS = { footnote: '\ufdd0', endnote: '\ufdd1' } as const;

/** [MS-DOC] Fib: where the table lists the places of the marks, and those at which the notes begin. */
const LISTS = [
  { sign: NOTE_SIGNS.footnote, marks: 0xaa, notes: 0xb2, textLength: LENGTHS.footnotes },
  { sign: NOTE_SIGNS.endnote, marks: 0x20a, notes: 0x212, textLength: LENGTHS.endnotes },
] as const;
/** Behind the places of the marks, two bytes tell how each looks. */
const MARK_BYTES = 6;

/** Puts a sign over the mark of each footnote and endnote, and over the line end that parts its text from the next one. */
export function markNotes(pieces: readonly Piece[], main: Buffer, table: Buffer): void {
  for (const { sign, marks, notes, textLength } of LISTS) {
    const markList = readList(main, table, marks);
    const noteList = readList(main, table, notes);
    const textStart = startOfText(main, textLength);
    const count = Math.min((markList.length - 4) / MARK_BYTES, noteList.length / 4);
    for (let index = 0; index + 1 <= count; index++) {
      putSign(pieces, markList.readUInt32LE(index * 4), sign);
      if (index > 0) putSign(pieces, textStart + noteList.readUInt32LE(index * 4) - 1, sign);
    }
  }
}

/** What is there of it, whatever length a damaged file claims. */
function readList(main: Buffer, table: Buffer, place: number): Buffer {
  const start = main.readUInt32LE(place);
  return table.subarray(start, start + main.readUInt32LE(place + 4));
}

function putSign(pieces: readonly Piece[], place: number, sign: string): void {
  const piece = pieces.findLast(({ startCp }) => startCp <= place);
  const at = place - (piece?.startCp ?? 0);
  if (piece && at < piece.text.length) piece.text = piece.text.slice(0, at) + sign + piece.text.slice(at + 1);
}
