/*
 * Turns a list number into the text of its format. Formats that count in Chinese go to
 * `inChinese`, with everyday or legal digits and units, and the others are handled one by one.
 * Unknown formats and numbers beyond the range of the signs fall back to plain digits.
 */
import { inLetters, inRoman } from '../../../../../common/markdown/listLetters';

const DIGITS = '零一二三四五六七八九';
const LEGAL_DIGITS = '零壹贰叁肆伍陆柒捌玖';
const STEMS = '甲乙丙丁戊己庚辛壬癸';

/** A number as Word shows it in a list of this format ([ECMA-376] ST_NumberFormat). */
export function formatNumber(number: number, format: string): string {
  if (/^(?:chinese|japanese|taiwanese)Counting/.test(format)) return inChinese(number, DIGITS, '十百千');
  if (/^(?:chineseLegal|japaneseLegal|ideographLegal)/.test(format)) {
    return inChinese(number, LEGAL_DIGITS, '拾佰仟');
  }
  switch (format) {
    case 'ideographTraditional':
      // `charAt` gives an empty string outside the ten signs, so 11 becomes `11`.
      return STEMS.charAt(number - 1) || String(number);
    case 'decimalZero':
      return String(number).padStart(2, '0');
    case 'decimalEnclosedCircle':
    case 'decimalEnclosedCircleChinese':
      return number >= 1 && number <= 20 ? String.fromCodePoint(0x2460 + number - 1) : String(number);
    case 'lowerRoman':
      return inRoman(number);
    case 'upperRoman':
      return inRoman(number).toUpperCase();
    case 'lowerLetter':
      return inLetters(number);
    case 'upperLetter':
      return inLetters(number).toUpperCase();
    default:
      return String(number);
  }
}

/** As far as lists go: 10 is 十, 105 is 一百零五. */
function inChinese(number: number, digits: string, units: string): string {
  if (number < 1 || number > 9999) return String(number);
  const places = Array.from(String(number), Number);
  const written = places.map((digit, index) => {
    // In 105, the 1 has index 0 and takes `units[1]`, 百. The last digit asks for position -1 and
    // gets no unit.
    const unit = units.charAt(places.length - index - 2);
    return digit === 0 ? digits.charAt(0) : digits.charAt(digit) + unit;
  });
  // A run of zeros is read once, and not at all at the end: 1005 is 一千零五, 100 is 一百.
  const text = written.join('').replace(/零+/g, '零').replace(/零$/, '');
  // From 10 to 19 the leading 一 is dropped, so 12 is 十二. Legal digits keep theirs: 壹拾贰.
  return number < 20 ? text.replace(/^一(?=十)/, '') : text;
}
