import type { Piece } from 'word-extractor/lib/word-ole-extractor.js';
import { RESULT } from '../../textUtils';
import { characterRuns } from './characterRuns';

/** A box to tick in a form. The \x01 has a property that tells where the data stream describes it. */
// biome-ignore lint/suspicious/noControlCharactersInRegex: [MS-DOC] They stand around the parts of a field.
const BOX = /(?<=\x13)[^\x01\x13-\x15]*FORMCHECKBOX[^\x01\x13-\x15]*\x01[^\x13-\x15]*\x14?(?=\x15)/g;
/** [MS-DOC] sprmCPicLocation. */
const LOCATION = 0x6a03;
/** [MS-DOC] FFData.iRes: the box is as the form had it at first. */
const AS_AT_FIRST = 25;

/** Shows whether the boxes of a form are ticked. The text keeps its length. */
export function markBoxes(pieces: readonly Piece[], main: Buffer, table: Buffer, data: Buffer): void {
  if (!pieces.some(({ text }) => text.includes('FORMCHECKBOX'))) return;
  const places = [...characterRuns(main, table)].flatMap(({ start, end, properties }) =>
    properties
      .filter(({ code }) => code === LOCATION)
      .map(({ place }) => ({ start, end, at: main.readUInt32LE(place + 2) })),
  );
  for (const piece of pieces) {
    piece.text = piece.text.replace(BOX, (field, index: number) => {
      const filePos = piece.startFilePos + (index + field.indexOf('\x01')) * piece.bpc;
      const found = places.find(({ start, end }) => start <= filePos && filePos < end);
      const sign = found && isTicked(data.subarray(found.at)) ? '☑' : '☐';
      return `${RESULT}${sign}`.padEnd(field.length, '\0');
    });
  }
}

/** [MS-DOC] NilPICFAndBinData, whose header ends where FFData begins. */
function isTicked(description: Buffer): boolean {
  if (description.length < 6) return false;
  const field = description.subarray(description.readUInt16LE(4));
  if (field.length < 12) return false;
  const state = (field.readUInt16LE(4) >> 2) & 0x1f;
  if (state !== AS_AT_FIRST) return state === 1;
  const behindName = 10 + 2 + field.readUInt16LE(10) * 2 + 2;
  return field[behindName] === 1;
}
