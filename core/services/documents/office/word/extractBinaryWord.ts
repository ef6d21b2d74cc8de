import { holdFormula, type Margins, RESULT, showReadings } from '../../textUtils';
import { readEquation } from '../equationTex';
import { markBoxes } from './markBoxes';
import { markLooks, readLooks } from './markLooks';
import { markNotes, NOTE_SIGNS } from './markNotes';
import { markPageNumbers } from './markPageNumbers';
import { markRowEnds } from './markRowEnds';
import { withoutFalseDeletions } from './withoutFalseDeletions';

/** [MS-DOC] In the text it stands for a picture, such as a formula. The library would remove it. */
const PICTURE = '\x01';
/** The same for a drawing beside the text: a picture, a shape or a text box. */
const DRAWING = '\x08';
/** Stands for it in what is answered. No text may contain it, says Unicode. */
export const PICTURE_SIGN = '\ufdd2';

/** A field that draws a formula has an instruction and no result, or an empty picture. */
// biome-ignore lint/suspicious/noControlCharactersInRegex: [MS-DOC] They stand around the parts of a field.
const EQUATION = /(?<=\x13)\s*(eq\s+[^\x13-\x15]+)(?:\x14\x01?)?(?=\x15)/gi;

/** Before a letter that counts the formulas: of each, no more than that has room in the text. */
const FORMULA = { sign: '\ufde3', first: 0x4e00 } as const;

/** Ends a line, too, but the library removes it. */
const COLUMN_BREAK = '\x0e';

/** What a person sees as a hyphen; the other one only allows a line to end there. */
const HYPHENS = { unbreakable: '\x1e', soft: '\x1f' } as const;

interface WordText {
  /** With one of the `NOTE_SIGNS` where a note belongs, and the `PICTURE_SIGN` for a picture. */
  readonly body: string;
  /** Nothing tells where they stand. */
  readonly textBoxes: string;
  /** How many drawings lie beside the text. */
  readonly drawingCount: number;
  /** One in each line. */
  readonly comments: string;
  readonly footnotes: readonly string[];
  readonly endnotes: readonly string[];
  readonly margins: Margins;
}

/** The library with its faults mended: it shows two hyphens wrongly, and takes spaced letters for deleted ones. */
export async function extractBinaryWord(file: Buffer, data: Buffer): Promise<WordText> {
  const [{ default: Extractor }, { default: Reader }] = await Promise.all([
    import('word-extractor/lib/word-ole-extractor.js'),
    import('word-extractor/lib/buffer-reader.js'),
  ]);
  let drawingCount = 0;
  const formulas: string[] = [];
  class MendedExtractor extends Extractor {
    protected override writePieces(main: Buffer, table: Buffer): void {
      super.writePieces(main, table);
      markBoxes(this._pieces, main, table, data);
      for (const piece of this._pieces) {
        drawingCount += piece.text.split(DRAWING).length - 1;
        // The library removes the zeros in the end.
        piece.text = showEquations(showReadings(piece.text), formulas)
          .replaceAll(HYPHENS.soft, '\0')
          .replaceAll(HYPHENS.unbreakable, '\u2011')
          .replaceAll(COLUMN_BREAK, '\n')
          .replaceAll(PICTURE, PICTURE_SIGN);
      }
      markNotes(this._pieces, main, table);
      markPageNumbers(this._pieces, main);
    }

    protected override writeParagraphProperties(main: Buffer, table: Buffer): void {
      // The library loses its way in the properties of wide tables, and fails or leaves their rows in one line.
      markRowEnds(this._pieces, main, table);
    }

    protected override writeCharacterProperties(main: Buffer, table: Buffer): void {
      super.writeCharacterProperties(withoutFalseDeletions(main, table), table);
      markLooks(this._pieces, main, table);
    }
  }
  const document = await new MendedExtractor().extract(new Reader(file));
  const read = (text: string) => showFormulas(readLooks(text), formulas);
  // Its filter would turn Chinese quotation marks and dashes into ASCII.
  const options = { filterUnicode: false, includeHeadersAndFooters: false };
  return {
    body: read(document.getBody(options)),
    drawingCount,
    textBoxes: read(document.getTextboxes(options)),
    comments: read(document.getAnnotations(options)),
    footnotes: read(document.getFootnotes(options)).split(NOTE_SIGNS.footnote),
    endnotes: read(document.getEndnotes(options)).split(NOTE_SIGNS.endnote),
    margins: {
      // Nothing tells which of the boxes stand below the text.
      headers: read(
        [
          document.getHeaders({ ...options, includeFooters: false }),
          document.getTextboxes({ filterUnicode: false, includeBody: false, includeHeadersAndFooters: true }),
        ].join('\n'),
      ).replaceAll(PICTURE_SIGN, ''),
      footers: read(document.getFooters(options)).replaceAll(PICTURE_SIGN, ''),
    },
  };
}

/** The text stays as long, as with the readings above words. */
function showEquations(text: string, formulas: string[]): string {
  const hold = (tex: string) => FORMULA.sign + String.fromCharCode(FORMULA.first + formulas.push(tex) - 1);
  return text.replace(EQUATION, (field, instruction: string) => {
    const shown = RESULT + readEquation(instruction, hold);
    return shown.length <= field.length ? shown.padEnd(field.length, '\0') : field;
  });
}

function showFormulas(text: string, formulas: readonly string[]): string {
  return text.replace(new RegExp(`${FORMULA.sign}(.)`, 'gs'), (_formula, letter: string) =>
    holdFormula(formulas[letter.charCodeAt(0) - FORMULA.first] ?? ''),
  );
}
