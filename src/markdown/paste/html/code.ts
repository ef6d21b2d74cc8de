import { findCodeSource } from '../../../../common/markdown/codeSource';
import { fenceCode } from '../../../../common/markdown/fenceCode';
import { collapseSpaces } from '../../text/pastedText';
import { textWithBreaks } from './textWithBreaks';

/** Code may hold backticks of its own: the ones around it must be more. */
export function codeSpan(element: Element): string {
  const code = collapseSpaces(codeText(element, ' '));
  if (code.trim() === '') return code;
  const runs = code.match(/`+/g) ?? [];
  const fence = '`'.repeat(runs.reduce((longest, run) => Math.max(longest, run.length), 0) + 1);
  return fence.length === 1 ? fence + code + fence : `${fence} ${code} ${fence}`;
}

export function codeFence(pre: Element): string {
  const { text, language } = readCode(pre);
  return fenceCode(text, language);
}

/** The break that pages set behind the last line begins no other. */
export function readCode(pre: Element) {
  const language = /language-([\w-]+)/.exec(pre.querySelector('code')?.className ?? '')?.[1] ?? '';
  return { text: codeText(findCodeSource(pre), '\n').trimEnd(), language };
}

/** No language takes the no-break spaces that keep an indentation in HTML. */
export function codeText(element: Element, lineBreak: string): string {
  return textWithBreaks(element, lineBreak).replaceAll('\u00a0', ' ');
}
