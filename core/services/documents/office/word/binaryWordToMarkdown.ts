import { asBuffer } from '../../containers/bytes';
import { compoundFileOf } from '../../containers/compoundFile';
import { ENCRYPTED } from '../../limits';
import { labelComments, noteMark, showSigns, textWithNotes, withMargins } from '../../textUtils';
import type { Converted, WithBudget } from '../../types';
import { countDrawnPictures } from '../countDrawnPictures';
import { extractBinaryWord, PICTURE_SIGN } from './extractBinaryWord';
import { NOTE_SIGNS } from './markNotes';

/** In the header of the main stream ([MS-DOC] FibBase). */
const ENCRYPTED_FLAG = { offset: 11, mask: 0x01 } as const;

const WORD_97 = Buffer.from('eca5', 'hex');

const ANY_SIGN = new RegExp(Object.values(NOTE_SIGNS).join('|'), 'g');

/** Word 97-2003 and WPS: the text of the body, its text boxes and notes, without its looks. */
export async function binaryWordToMarkdown(bytes: Uint8Array, { budget }: WithBudget): Promise<Converted> {
  const file = await compoundFileOf(bytes);
  const header = file.stream('WordDocument');
  // The extractor does not look at this, and would read the cipher as text.
  if ((header?.[ENCRYPTED_FLAG.offset] ?? 0) & ENCRYPTED_FLAG.mask) throw new Error(ENCRYPTED);
  if (header?.indexOf(WORD_97) !== 0) throw new Error('不支持 Word 95 及更早的文档，请先另存为较新的格式');

  const { body, textBoxes, comments, drawingCount, footnotes, endnotes, margins } = await extractBinaryWord(
    asBuffer(bytes),
    file.stream('Data') ?? Buffer.alloc(0),
  );
  const whole = `${body}\n${textBoxes}\n${labelComments(comments)}`;
  const waiting = { footnotes: footnotes.values(), endnotes: endnotes.values() };
  const notes: string[] = [];
  const text = whole.replace(ANY_SIGN, (sign) => {
    const { value = '' } = waiting[sign === NOTE_SIGNS.footnote ? 'footnotes' : 'endnotes'].next();
    return noteMark(notes.push(value));
  });
  const pictures = ['0Table', '1Table'].map((name) =>
    countDrawnPictures(file.stream(name) ?? Buffer.alloc(0)),
  );
  budget.skipped += Math.min(drawingCount, Math.max(...pictures));
  const [marked = '', ...markedNotes] = [text, ...notes].map((part) =>
    part.replaceAll(PICTURE_SIGN, () => budget.leaveOut()),
  );
  const markdown = showSigns(withMargins(textWithNotes(marked, markedNotes), margins));
  if (!markdown) throw new Error('没有读到文字内容');
  return { markdown };
}
