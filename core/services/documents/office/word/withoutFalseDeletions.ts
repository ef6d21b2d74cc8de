/** [MS-DOC] Fib.fcPlcfBteChpx and lcbPlcfBteChpx: where the table lists the pages of character properties. */
const LIST = { start: 0xfa, length: 0xfe } as const;
const PAGE_BYTES = 512;

/** [MS-DOC] Sprm: a property's code, whose highest three bits tell the length of its value. */
const DELETED = 0x0800;
const CODE_END = 0x1f;
const VALUE_BYTES = [1, 1, 2, 4, 2, 2, undefined, 3];

/**
 * The main stream of a Word file, changed for a reader that knows the mark of deleted text only by the end of its code,
 * which the distance between letters shares: the codes of the others get another end.
 */
export function withoutFalseDeletions(main: Buffer, table: Buffer): Buffer {
  const changed = Buffer.from(main);
  const start = main.readUInt32LE(LIST.start);
  const count = Math.max(0, (main.readUInt32LE(LIST.length) - 4) / 8);
  for (let index = 0; index < count; index++) {
    const number = table.readUInt32LE(start + (count + 1 + index) * 4);
    changePage(changed.subarray(number * PAGE_BYTES, (number + 1) * PAGE_BYTES));
  }
  return changed;
}

function changePage(page: Buffer): void {
  const runCount = page.at(-1) ?? 0;
  const offsetsStart = (runCount + 1) * 4;
  for (const offset of new Set(page.subarray(offsetsStart, offsetsStart + runCount))) {
    const start = offset * 2 + 1;
    // Without an offset, a run looks like its paragraph.
    if (offset > 0) changeCodes(page.subarray(start, start + (page[start - 1] ?? 0)));
  }
}

function changeCodes(properties: Buffer): void {
  for (let at = 0; at + 2 < properties.length; ) {
    const code = properties.readUInt16LE(at);
    if ((code & CODE_END) === 0 && code !== DELETED) properties.writeUInt16LE(code | 1, at);
    at += 2 + (VALUE_BYTES[code >> 13] ?? 1 + (properties[at + 2] ?? 0));
  }
}
