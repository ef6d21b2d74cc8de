/*
 * Builds small formulas as XML, has `formulaTex` write them and compares the TeX exactly. Temml
 * then draws the same TeX, so an expectation that is no valid formula fails as well. The helpers
 * leave out namespace prefixes, as the elements are told apart by their local names.
 */
import temml from 'temml';
import { expect, it } from 'vitest';
import { descendants, xmlDocument } from '../../../utils/xml';
import { formulaTex } from './formulaTex';

const text = (words: string) => `<r><t>${words}</t></r>`;
const within = (begin: string, end: string, content: string) =>
  `<d><dPr><begChr val="${begin}"/><endChr val="${end}"/></dPr><e>${content}</e></d>`;
const cell = (words: string) => `<e>${text(words)}</e>`;
/**
 * The third cell has a run without words. Its row must still come out as `&d`, or `d` would move
 * to the first column.
 */
const matrix = `<m><mr>${cell('a')}${cell('b')}</mr><mr>${cell('')}${cell('d')}</mr></m>`;

// In "numbers and units", the blank between `20` and `m` becomes `\;`, as TeX drops plain ones,
// while the blank behind the comma stays as it is.
it.each([
  [
    'a determinant',
    within('|', '|', matrix),
    '\\left\\vert \\begin{matrix}a&b\\\\&d\\end{matrix}\\right\\vert',
  ],
  ['numbers and units', `${text('20 m/s, 50')}${text('\u2003')}${text('%')}`, '20\\;m/s, 50\\quad \\%'],
  [
    'cases, one of them with a matrix',
    within('{', '', `<eqArr><e>${text('&amp;a &amp;b')}</e><e>${matrix}</e></eqArr>`),
    '\\left\\{\\begin{array}{l} a b\\\\\\begin{matrix}a&b\\\\&d\\end{matrix}\\end{array}\\right.',
  ],
  [
    'a number of choices',
    within('(', ')', `<f><fPr><type val="noBar"/></fPr><num>${text('n')}</num><den>${text('k')}</den></f>`),
    '\\left(\\genfrac{}{}{0pt}{}{n}{k}\\right)',
  ],
  [
    'the conditions of a reaction',
    `<groupChr><groupChrPr><chr val="→"/></groupChrPr><e>${text('高温')}</e></groupChr>`,
    '\\xrightarrow{\\text{高温}}',
  ],
  [
    'a brace with its words',
    `<limLow><e><groupChr><e>${text('ab')}</e></groupChr></e><lim>${text('n')}</lim></limLow>`,
    '\\underbrace{ab}_{n}',
  ],
  [
    'a sign with a word above',
    `<limUpp><e>${text('=')}</e><lim>${text('def')}</lim></limUpp>`,
    '\\overset{def}{=}',
  ],
  [
    'a formula with its number',
    `<eqArr><eqArrPr><maxDist val="1"/></eqArrPr><e>${text('a=b')}${text('#')}${within('(', ')', text('1'))}</e></eqArr>`,
    '\\begin{array}{l}a=b\\qquad \\left(1\\right)\\end{array}',
  ],
  ['a norm', within('‖', '‖', text('v')), '\\left\\Vert v\\right\\Vert'],
  ['a probability', text('P(A|B)'), 'P(A\\vert B)'],
])('writes %s so that it can be drawn, also in the cell of a table', async (_what, formula, tex) => {
  const [element] = descendants(await xmlDocument(`<oMath>${formula}</oMath>`), 'oMath');
  // Without an element this is undefined, and the comparison below fails.
  const written = element && formulaTex(element);
  expect(written).toBe(tex);
  // Without `throwOnError`, Temml would draw a faulty formula as an error message and the test
  // would pass.
  expect(() => temml.renderToString(tex, { throwOnError: true })).not.toThrow();
});
