import { parseHtml } from '../../markdown/paste/html/parseHtml';

const KEEPS_BLANKS = /white-space:\s*pre/i;
const CODE_FONT = /font-family:[^;]*(?:consolas|menlo|monaco|courier|mono|code|fira|cascadia)/i;

/** Whether it is what code editors copy: coloured lines in a box of fixed-width type. */
export function isCodeStyledHtml(html: string): boolean {
  if (!KEEPS_BLANKS.test(html)) return false;
  const first = parseHtml(html).content.querySelector(':not(meta, title, style, link)');
  const style = first?.tagName === 'PRE' ? '' : (first?.getAttribute('style') ?? '');
  return KEEPS_BLANKS.test(style) && CODE_FONT.test(style);
}
