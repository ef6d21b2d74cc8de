import type { Piece } from 'word-extractor/lib/word-ole-extractor.js';
import { PAGE_SIGN } from '../../textUtils';
import { LENGTHS, startOfText } from './textLengths';

/** A field has a sign before it, one before what it shows, and one behind that. */
// biome-ignore lint/suspicious/noControlCharactersInRegex: they are what is looked for
const PAGE_FIELD = /\x13\s*(?:PAGE|NUMPAGES|SECTIONPAGES)\b[^\x13-\x15]*(?:\x14[^\x13-\x15]*)?\x15/gi;

/** Leaves a sign for each page's number above or below the text, where the file holds that of one page. */
export function markPageNumbers(pieces: readonly Piece[], main: Buffer): void {
  const start = startOfText(main, LENGTHS.headers);
  const end = startOfText(main, LENGTHS.macros);
  const boxes = startOfText(main, LENGTHS.headerBoxes);
  for (const piece of pieces) {
    piece.text = piece.text.replace(PAGE_FIELD, (field, index: number) => {
      const place = piece.startCp + index;
      const isMargin = (place >= start && place < end) || place >= boxes;
      // The library removes the zeros in the end.
      return isMargin ? PAGE_SIGN.padEnd(field.length, '\0') : field;
    });
  }
}
