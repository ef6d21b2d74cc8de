/** [MS-ODRAW] OfficeArtFBSE: what a file of Office 97-2003 says about each of its pictures. */
const ENTRY = { type: Buffer.from('07f0', 'hex'), leastBytes: 36, kinds: 0x0002, uses: 32 } as const;

/** How many pictures a stream holds that are used in it. */
export function countDrawnPictures(stream: Buffer): number {
  let count = 0;
  for (let at = stream.indexOf(ENTRY.type); at >= 0; at = stream.indexOf(ENTRY.type, at + 2)) {
    const start = at - 2;
    if (start < 0 || start + 8 + ENTRY.leastBytes > stream.length) continue;
    const instance = stream.readUInt16LE(start) >> 4;
    const isEntry =
      (stream.readUInt16LE(start) & 0xf) === 2 &&
      [stream[start + 8], stream[start + 9]].includes(instance) &&
      stream.readUInt32LE(start + 4) >= ENTRY.leastBytes;
    if (isEntry && stream.readUInt32LE(start + ENTRY.uses) > 0) count++;
  }
  return count;
}
