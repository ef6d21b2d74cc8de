import { PiecedText } from '../../textUtils';

/** The first halves of characters that take two places. Without a second one, they stand for the raised letters. */
const FIRST_HALF = 0xd800;
const RAISED = /((?:[\ud800-\udbff](?![\udc00-\udfff]))+)/;

/** Marks the letters and digits of a raised text, but not those of East Asia. The text keeps its length. */
export function raise(text: string): string {
  return text.replace(/[!-\u03ff]/g, (letter) => String.fromCharCode(FIRST_HALF + letter.charCodeAt(0)));
}

/** The text with the marks that a note knows. */
export function readRaised(text: string): string {
  const read = new PiecedText();
  text.split(RAISED).forEach((piece, index) => {
    const isRaised = index % 2 === 1;
    read.add(isRaised ? Array.from(piece, lower).join('') : piece, isRaised);
  });
  return String(read);
}

function lower(half: string): string {
  return String.fromCharCode(half.charCodeAt(0) - FIRST_HALF);
}
