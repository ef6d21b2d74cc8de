import { showBoxes } from './boxes';
import { textToMarkdown } from './plainText';

/** Stands for the number of a page, or of all pages. No text may contain it, says Unicode. */
export const PAGE_SIGN = '\ufdd3';

/** What a page's number has around it, as in "第 3 页，共 9 页", "Page 3 of 9" or "机密 | 3". */
const AROUND = String.raw`(?:[ 第共总頁张張/|,，:：·.—–-]|页[码次数]?|\b(?:pages?|of|pp?)\b){0,9}`;
const PAGE_NUMBER = new RegExp(`(?:${AROUND}${PAGE_SIGN})+${AROUND}`, 'gi');
const PICTURE = /\(data:[^)]*\)/g;

/** The words that stand above and below each page, in any number of lines. */
export interface Margins {
  readonly headers: string;
  readonly footers: string;
}

/** Puts them behind the document, each line once. What the document itself says in a line is left out. */
export function withMargins(markdown: string, { headers, footers }: Margins): string {
  const lines = [...linesOf('页眉', headers), ...linesOf('页脚', footers)];
  if (lines.length === 0) return markdown;
  const known = new Set(markdown.replace(PICTURE, '').split('\n').map(lettersOf));
  const shown: string[] = [];
  for (const { kind, words } of lines) {
    const letters = lettersOf(words);
    if (!known.has(letters)) shown.push(`${kind}：${words}`);
    known.add(letters);
  }
  return [markdown, showBoxes(textToMarkdown(shown.join('\n')))].filter(Boolean).join('\n\n');
}

function linesOf(kind: string, text: string) {
  return text
    .split(/[\r\n]+/)
    .map((line) => ({ kind, words: line.replace(/\s+/g, ' ').replace(PAGE_NUMBER, ' ').trim() }))
    .filter(({ words }) => lettersOf(words));
}

/** Without signs, which look otherwise in Markdown. */
function lettersOf(line: string): string {
  return line.replace(/[^\p{L}\p{N}]+/gu, '');
}
