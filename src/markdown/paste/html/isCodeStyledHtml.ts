import { parseHtml } from './parseHtml';

const KEEPS_BLANKS = /white-space:\s*pre/i;
const CODE_FONT = /font-family:[^;]*(?:consolas|menlo|monaco|courier|mono|code|fira|cascadia)/i;

/** Whether it is what code editors copy: coloured lines in a box of fixed-width type. */
export function isCodeStyledHtml(html: string): boolean {
  if (!KEEPS_BLANKS.test(html)) return false;
  const style = readStyle(html);
  return KEEPS_BLANKS.test(style) && CODE_FONT.test(style);
}

/** Of a piece of code in a sentence, browsers copy no more than its looks. */
export function isInCodeFont(html: string): boolean {
  return CODE_FONT.test(readStyle(html));
}

function readStyle(html: string): string {
  const first = parseHtml(html).content.querySelector(':not(meta, title, style, link)');
  return first?.tagName === 'PRE' ? '' : (first?.getAttribute('style') ?? '');
}
