import { normalizeLineEndings } from './pasteParser';

const LIST_ITEM = /^[ \t]*(?:[-*+]|\d{1,3}[.)])[ \t]+\S/gm;

const SIGNS: readonly (readonly [weight: number, pattern: RegExp])[] = [
  [2, /^ {0,3}(?:```|~~~)/m],
  [2, /^[ \t]*(?:\|[ \t]*)?:?-{3,}:?(?:[ \t]*\|[ \t]*:?-{3,}:?)+[ \t]*(?:\|[ \t]*)?$/m],
  [1, /^#{1,6}[ \t]+\S/m],
  [1, /^> ?\S/m],
  [1, /\*\*[^*\n]+\*\*/],
  [1, /\[[^[\]\n]+\]\((?:https?:\/\/|\.{0,2}\/)[^\s)]*\)/],
  [1, /(?<!`)`[^`\n]+`(?!`)/],
];

/** Whether a text is meant as Markdown. One weak sign may be chance, and so may anything in a single line. */
export function scoreMarkdownLikelihood(pasted: string): boolean {
  const text = normalizeLineEndings(pasted);
  if (!text.includes('\n')) return false;
  const hasList = (text.match(LIST_ITEM)?.length ?? 0) >= 2;
  return SIGNS.reduce((sum, [weight, sign]) => sum + (sign.test(text) ? weight : 0), Number(hasList)) >= 2;
}
