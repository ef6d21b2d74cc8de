import { attr, type XmlElement } from '../../../../utils/xml';
import { formatNumber } from '../numbering/numberFormats';

/** What `formatNumber` calls the numbers of a scheme, by how the scheme's name begins. Those of the rest are digits. */
const FORMATS: ReadonlyMap<string, string> = new Map([
  ['alphaLc', 'lowerLetter'],
  ['alphaUc', 'upperLetter'],
  ['romanLc', 'lowerRoman'],
  ['romanUc', 'upperRoman'],
  ['circleNum', 'decimalEnclosedCircle'],
  ['ea1', 'chineseCounting'],
]);
const SCHEME = /^(alphaLc|alphaUc|romanLc|romanUc|circleNum|ea1)\w*?(ParenBoth|ParenR|Period)?$/;

/** Such as "B." or "②", to which others refer. Empty for digits, which are all that the lists of a note know. */
export function itemLabel(numbering: XmlElement, number: number): string {
  const [, kind = '', end] = SCHEME.exec(attr(numbering, 'type') ?? '') ?? [];
  const format = FORMATS.get(kind);
  if (!format) return '';
  const closing = end === 'Period' ? '.' : end ? ')' : '';
  return (end === 'ParenBoth' ? '(' : '') + formatNumber(number, format) + closing;
}
