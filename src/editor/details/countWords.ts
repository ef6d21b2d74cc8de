import { replaceTableBlocks } from '../../../common/markdown/replaceTableBlocks';

const WORDS_PER_MINUTE = 400;

const blank = () => ' ';

/** Each step is in proportion to the text, whatever is left open in it. */
const REDUCTIONS: readonly (readonly [RegExp, (...match: string[]) => string])[] = [
  [
    /!?\[\[([^[\]|\n]*)(?:\|([^[\]\n]*))?\]\]/g,
    (_link, target = '', alias = '') => ` ${(alias || target).split('#', 1)[0]} `,
  ],
  [/```.*\n?/g, blank],
  [/!\[[^[\]]*\]\((?:[^()\n]|\([^()\n]*\))*\)/g, blank],
  [/\[([^[\]]*)\]\((?:[^()\n]|\([^()\n]*\))*\)/g, (_link, text = '') => ` ${text} `],
  [/<[^<>]*>/g, blank],
  [/&(?:nbsp|amp|lt|gt|quot|#39);/g, blank],
  [/[#>*_~|=\-[\](){},.:;!?`"'“”，。！？、；：《》「」『』]/g, blank],
];

const COUNTED =
  /\p{Script=Latin}+|\p{N}|\p{Script=Han}|\p{Script=Hiragana}|\p{Script=Katakana}|\p{Script=Hangul}|\p{Extended_Pictographic}/gu;

/** What a reader sees of the Markdown, as far as it counts. */
export function markdownToCountableText(markdown: string): string {
  const lines = replaceTableBlocks(markdown.split('\n'), (_block, rows) =>
    rows.flatMap((row) => row.map(({ text }) => text)).join('\n'),
  );
  return REDUCTIONS.reduce((text, [pattern, put]) => text.replace(pattern, put), lines.join('\n'));
}

/** The words, and the characters of scripts that are written without blanks. */
export function countWords(markdown: string): number {
  return markdownToCountableText(markdown).match(COUNTED)?.length ?? 0;
}

/** In minutes. */
export function readingTime(words: number): number {
  return Math.max(1, Math.round(words / WORDS_PER_MINUTE));
}
