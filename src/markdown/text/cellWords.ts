const LETTER = String.raw`[^\s\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}\u3000-\u303f\uff00-\uffef]`;
const UNIT = String.raw`(?:\p{Script=Han}{1,2}|[A-Za-z]{1,3})`;
const WORD = new RegExp(String.raw`${LETTER}+(?:(?<=\d) ?${UNIT}(?:/${UNIT})?(?!\p{L}))?`, 'gu');
/** With its sign and unit. */
const NUMBER = new RegExp(String.raw`^[^\p{L}]{1,24}${UNIT}?(?:/${UNIT})?$`, 'u');
/** What is longer is mostly an address. */
const LONG = 16;

interface CellWord {
  readonly text: string;
  readonly index: number;
  /** In the widths of a digit. */
  readonly length: number;
  /** Half a number would read as another one. */
  readonly staysWhole: boolean;
}

/** What of a table's text reads as one: words, numbers, dates, amounts with their units. Chinese text can be broken anywhere. */
export function listCellWords(cellText: string): readonly CellWord[] {
  return Array.from(cellText.matchAll(WORD), ({ 0: text, index }) => {
    const length = text.replace(/\p{Script=Han}/gu, '00').length;
    return { text, index, length, staysWhole: length <= LONG || NUMBER.test(text) };
  });
}
