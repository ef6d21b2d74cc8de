/** [MS-DOC] Fib.fcPlcfBteChpx and lcbPlcfBteChpx: where the table lists the pages of character properties. */
const LIST = { start: 0xfa, length: 0xfe } as const;
const PAGE_BYTES = 512;
/** [MS-DOC] Sprm: the highest three bits of a property's code tell the length of its value. */
const VALUE_BYTES = [1, 1, 2, 4, 2, 2, undefined, 3];

interface CharacterRun {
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

/** The texts of a Word 97-2003 file that have looks of their own. */
export function* characterRuns(main: Buffer, table: Buffer): Generator<CharacterRun> {
  const start = main.readUInt32LE(LIST.start);
  const count = Math.max(0, (main.readUInt32LE(LIST.length) - 4) / 8);
  for (let index = 0; index < count; index++) {
    const number = table.readUInt32LE(start + (count + 1 + index) * 4);
    yield* runsOfPage(main, number * PAGE_BYTES);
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
    yield { start, end, properties: [...readProperties(main, pageStart + offset * 2)] };
  }
}

function* readProperties(main: Buffer, start: number): Generator<Property> {
  const end = Math.min(main.length, start + 1 + (main[start] ?? 0));
  for (let place = start + 1; place + 2 < end; ) {
    const code = main.readUInt16LE(place);
    yield { code, place };
    place += 2 + (VALUE_BYTES[code >> 13] ?? 1 + (main[place + 2] ?? 0));
  }
}
