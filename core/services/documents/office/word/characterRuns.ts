import type { Piece } from 'word-extractor/lib/word-ole-extractor.js';

/** [MS-DOC] Fib.fcPlcfBteChpx and fcPlcfBtePapx: where the table lists the pages of properties. Each length follows. */
const LISTS = { characters: 0xfa, paragraphs: 0x102 } as const;
export const PAGE_BYTES = 512;
/** [MS-DOC] Sprm: the highest three bits of a property's code tell the length of its value. */
const VALUE_BYTES = [1, 1, 2, 4, 2, 2, undefined, 3];
/** [MS-DOC] sprmTDefTable: the columns of a table, whose length takes two bytes. */
const COLUMNS = 0xd608;

export interface CharacterRun {
  /** Where its text begins and ends in the main stream. */
  readonly start: number;
  readonly end: number;
  /** Those that set it apart from its paragraph. Several runs may share them. */
  readonly properties: readonly Property[];
}

interface Property {
  readonly code: number;
  /** Where its code stands in the main stream, and behind it its value. */
  readonly place: number;
}

/** Changes the texts whose looks are meant. Each has to keep its length. */
export function changeRuns(
  pieces: readonly Piece[],
  runs: readonly CharacterRun[],
  change: (text: string) => string,
): void {
  if (runs.length === 0) return;
  for (const piece of pieces) {
    const letters = Buffer.from(piece.text, 'utf16le');
    const toPlace = (filePos: number) =>
      Math.min(letters.length, Math.max(0, ((filePos - piece.startFilePos) / piece.bpc) * 2));
    for (const { start, end } of runs) {
      const [from, to] = [toPlace(start), toPlace(end)];
      if (from < to) letters.write(change(letters.toString('utf16le', from, to)), from, 'utf16le');
    }
    piece.text = letters.toString('utf16le');
  }
}

/** The texts of a Word 97-2003 file that have looks of their own. */
export function* characterRuns(main: Buffer, table: Buffer): Generator<CharacterRun> {
  for (const pageStart of propertyPages(main, table, 'characters')) yield* runsOfPage(main, pageStart);
}

/** Where the pages begin in the main stream. */
export function* propertyPages(main: Buffer, table: Buffer, of: keyof typeof LISTS): Generator<number> {
  const start = main.readUInt32LE(LISTS[of]);
  const count = Math.max(0, (main.readUInt32LE(LISTS[of] + 4) - 4) / 8);
  for (let index = 0; index < count; index++) {
    yield table.readUInt32LE(start + (count + 1 + index) * 4) * PAGE_BYTES;
  }
}

function* runsOfPage(main: Buffer, pageStart: number): Generator<CharacterRun> {
  const page = main.subarray(pageStart, pageStart + PAGE_BYTES);
  const count = page.at(-1) ?? 0;
  for (let index = 0; index < count; index++) {
    const offset = page[(count + 1) * 4 + index] ?? 0;
    // Without an offset, a run looks like its paragraph.
    if (offset === 0) continue;
    const [start, end] = [page.readUInt32LE(index * 4), page.readUInt32LE((index + 1) * 4)];
    const place = pageStart + offset * 2;
    yield { start, end, properties: [...readProperties(main, place + 1, place + 1 + (main[place] ?? 0))] };
  }
}

export function* readProperties(main: Buffer, start: number, end: number): Generator<Property> {
  for (let place = start; place + 2 < Math.min(main.length, end); ) {
    const code = main.readUInt16LE(place);
    yield { code, place };
    const length = main[place + 2] ?? 0;
    const variable = code === COLUMNS ? length + 256 * (main[place + 3] ?? 0) : length;
    place += 2 + (VALUE_BYTES[code >> 13] ?? 1 + variable);
  }
}
