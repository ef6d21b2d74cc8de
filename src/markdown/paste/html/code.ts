/*
 * Writes code elements as Markdown: a span within a sentence, or a fence that takes its language
 * from a class such as `language-ts`.
 */
import { fenceCode } from '../../../../common/markdown/fenceCode';
import { collapseSpaces } from '../../text/pastedText';
import { textWithBreaks } from './textWithBreaks';

/** Code may hold backticks of its own: the ones around it must be more. */
export function codeSpan(element: Element): string {
  const code = collapseSpaces(textWithBreaks(element, ' ')).replaceAll('\u00a0', ' ');
  if (code.trim() === '') return code;
  const runs = code.match(/`+/g) ?? [];
  const fence = '`'.repeat(runs.reduce((longest, run) => Math.max(longest, run.length), 0) + 1);
  // Code holding two backticks in a row gets three around it, with blanks to keep both apart.
  return fence.length === 1 ? fence + code + fence : `${fence} ${code} ${fence}`;
}

export function codeFence(pre: Element): string {
  const [, language = ''] = /language-(\S+)/.exec(pre.querySelector('code')?.className ?? '') ?? [];
  return fenceCode(pre.textContent.trimEnd(), language);
}
