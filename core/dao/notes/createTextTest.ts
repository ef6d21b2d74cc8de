import { acrossMarks } from '../../../common/markdown/acrossMarks';
import { shapeTexts } from '../../../common/shapeTexts';
import { sceneElements } from '../../utils/sceneElements';

/** In the JSON of a whiteboard. All else there are numbers and words that nobody has written. */
const SHAPE_TEXTS = /"(?:text|originalText|name)":\s*"((?:[^"\\]|\\.)*)"/g;
const ANY_LETTER = String.raw`(?:[\x00-\x7f]|[\xc0-\xff][\x80-\xbf]+)`;

type Content = { readonly content: Buffer; readonly note_type: string | null };

/**
 * Tells which of the texts the words of a note hold: one bit for each. It stops at the first one that is neither there nor
 * `elsewhere`. "%" and "_" stand for other letters, as they do for LIKE. It looks at the bytes: to make texts of 20,000 notes
 * takes longer than to search them.
 */
export function createTextTest(texts: readonly string[]): (note: Content, elsewhere: number) => number {
  const tests = texts.map(createTest);
  const testAll = (bytes: string, elsewhere: number) => {
    let found = 0;
    for (const [index, test] of tests.entries()) {
      if (test(bytes)) found |= 1 << index;
      else if (!(elsewhere & (1 << index))) break;
    }
    return found;
  };
  return ({ content, note_type }, elsewhere) => {
    const bytes = content.toString('latin1');
    if (note_type !== 'whiteboard') return testAll(bytes, elsewhere);
    const texts = Array.from(bytes.matchAll(SHAPE_TEXTS), ([, text]) => text).join('\n');
    // Only the scene tells which shapes are erased, but reading it takes long.
    if (testAll(texts, elsewhere) === 0) return 0;
    const written = shapeTexts(sceneElements(content.toString()) ?? []);
    return testAll(Buffer.from(written).toString('latin1'), elsewhere);
  };
}

function createTest(text: string): (bytes: string) => boolean {
  const parts = text.split('%').map((part) => new RegExp(acrossMarks(part, toBytes), 'g'));
  const letters = pickLetters(text);
  return (bytes) => {
    let end = 0;
    return (
      letters.every((letter) => bytes.includes(letter)) &&
      parts.every((part) => {
        part.lastIndex = end;
        const isFound = part.test(bytes);
        end = part.lastIndex;
        return isFound;
      })
    );
  };
}

/** Most notes lack one of them, which is found out sooner. Their first byte is left out, as most Chinese letters share a few. */
function pickLetters(text: string): readonly string[] {
  const letters = [...new Set(text.match(/[^\0-\x7f]/gu))].slice(0, 8);
  return letters.map((letter) => Buffer.from(letter).subarray(1).toString('latin1'));
}

function toBytes(letter: string): string {
  if (letter === '_') return ANY_LETTER;
  if (letter === ' ') return String.raw`(?: |\xc2\xa0|\xe3\x80\x80)`;
  if (/[a-z]/i.test(letter)) return `[${letter.toLowerCase()}${letter.toUpperCase()}]`;
  return Array.from(Buffer.from(letter), (byte) => `\\x${byte.toString(16).padStart(2, '0')}`).join('');
}
