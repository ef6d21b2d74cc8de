import { fenceCode } from '../../../common/markdown/fenceCode';
import { escapeRegExp } from '../../utils/escapeRegExp';
import { FENCE, quoteLines } from './linePrefixes';

/** What stands at the beginning of a line and isn't part of its words. */
const PREFIX = /^(?:\s|#{1,6}\s|>|(?:[-*+]|\d+[.)])\s(?:\[[ xX]\]\s)?)*/;
/** In marks it would bind its task to no todo any more. */
const TODO = /^\[.*\]\(<?app:\/\/todo\//i;
const LINK = /(!?\[[^\]]*\]\([^)]*\))/;

/** Marks around the words of each line and cell: around several, they would be no marks. The first line can begin within a row. */
export function markWords(source: string, before: string, after: string, isInRow = false): string {
  let isInCode = false;
  // Within such marks, others of their kind would end them.
  const sign = escapeRegExp(before);
  const inner = new RegExp(`${sign}(?=\\S)(.*?\\S)${sign}`, 'g');
  const mark = (words: string) => {
    const plain = before.length === 2 ? words.replace(inner, '$1') : words;
    return plain.replace(/\S(?:.*\S)?/, (found) => before + found + after);
  };
  const markAround = (words: string) =>
    // In code a link would be none, and a picture would be gone.
    before === '`'
      ? words
          .split(LINK)
          .map((part, index) => (index % 2 ? part : mark(part)))
          .join('')
      : mark(words);
  return source
    .split('\n')
    .map((line, index) => {
      const isFence = FENCE.test(line);
      if (isFence) isInCode = !isInCode;
      if (isFence || isInCode || /^[\s|:-]*$/.test(line)) return line;
      if (/^\s*\|/.test(line) || (isInRow && index === 0)) return line.replace(/[^|]+/g, markAround);
      const [prefix = ''] = PREFIX.exec(line) ?? [];
      const words = line.slice(prefix.length);
      return TODO.test(words) ? line : prefix + markAround(words);
    })
    .join('\n');
}

/** A callout or a block of code around whole lines. */
export function wrapLines(source: string, before: string): string {
  if (before.startsWith('`')) return fenceCode(source);
  const isText = !FENCE.test(source) && !/^\s*(?:[-*+]\s|#{1,6}\s|\d+[.)]\s|>|\|)/.test(source);
  return isText ? before + quoteLines(source).slice(2) : `${before.trimEnd()}\n${quoteLines(source)}`;
}

/** Whether a formula, a title or the words of a link would swallow what is selected. */
export function isSwallowed(selected: string, before: string, isSeveral = selected.includes('\n')): boolean {
  if (!/^(?:\$|\[|\n\$\$)/.test(before)) return false;
  return isSeveral || (before === '[' ? /(?<!!)\[[^\]]*\]\(/ : /\]\(/).test(selected);
}
