import type { Piece } from 'word-extractor/lib/word-ole-extractor.js';
import { PAGE_BYTES, propertyPages, readProperties } from './characterRuns';

/** [MS-DOC] Sprm: the end of a table's row, and properties that are too long for their page, as those of wide rows. */
const ROW_END = 0x2417;
const ELSEWHERE = 0x6646;
/** [MS-DOC] PapxFkp: behind the places of the texts, this many bytes for each tell where its properties are. */
const ENTRY_BYTES = 13;
/** Ends both cells and rows. */
const CELL_MARK = '\x07';

/** Ends the lines of tables, also of those with many columns. The text keeps its length. */
export function markRowEnds(pieces: readonly Piece[], main: Buffer, table: Buffer): void {
  const ends = new Set(findRowEnds(main, table));
  for (const piece of pieces) {
    piece.text = piece.text.replaceAll(CELL_MARK, (mark, index: number) =>
      ends.has(piece.startFilePos + index * piece.bpc) ? '\n' : mark,
    );
  }
}

/** The row's own mark is a paragraph without text. */
function* findRowEnds(main: Buffer, table: Buffer): Generator<number> {
  for (const pageStart of propertyPages(main, table, 'paragraphs')) {
    const page = main.subarray(pageStart, pageStart + PAGE_BYTES);
    const count = page.at(-1) ?? 0;
    for (let index = 0; index < count; index++) {
      const [start, end] = [page.readUInt32LE(index * 4), page.readUInt32LE((index + 1) * 4)];
      const offset = page[(count + 1) * 4 + index * ENTRY_BYTES] ?? 0;
      if (offset > 0 && end - start <= 2 && endsRow(main, pageStart + offset * 2)) yield start;
    }
  }
}

function endsRow(main: Buffer, place: number): boolean {
  // The length is counted in pairs of bytes, and stands in the second byte where the first is 0.
  const pairs = main[place] ?? 0;
  const [start, end] = pairs
    ? [place + 1, place + pairs * 2]
    : [place + 2, place + 2 + (main[place + 1] ?? 0) * 2];
  // The paragraph's style comes first.
  const properties = [...readProperties(main, start + 2, end)];
  return properties.some(({ code }) => code === ROW_END || code === ELSEWHERE);
}
