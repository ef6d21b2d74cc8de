import { characterRuns } from './characterRuns';

/** [MS-DOC] Sprm: the mark of deleted text, and the part of a code that the reader looks at. */
const DELETED = 0x0800;
const CODE_END = 0x1f;

/**
 * The main stream of a Word file, changed for a reader that knows the mark of deleted text only by the end of its code,
 * which the distance between letters shares: the codes of the others get another end.
 */
export function withoutFalseDeletions(main: Buffer, table: Buffer): Buffer {
  const changed = Buffer.from(main);
  for (const { properties } of characterRuns(main, table)) {
    for (const { code, place } of properties) {
      if ((code & CODE_END) === 0 && code !== DELETED) changed.writeUInt16LE(code | 1, place);
    }
  }
  return changed;
}
