/** [MS-DOC] Fib: the lengths of the texts that follow each other in a file, from that of the body. */
export const LENGTHS = {
  body: 0x4c,
  footnotes: 0x50,
  headers: 0x54,
  /** Always without any. */
  macros: 0x58,
  endnotes: 0x60,
  headerBoxes: 0x68,
} as const;

/** Where the text with this length begins. */
export function startOfText(main: Buffer, length: number): number {
  let start = 0;
  for (let at: number = LENGTHS.body; at < length; at += 4) start += main.readUInt32LE(at);
  return start;
}
