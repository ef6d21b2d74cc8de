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
  const [code, ...others] = pre.querySelectorAll('code');
  // Some pages put each line into an element of its own, and others mark a word of the text.
  const source = code && others.length === 0 && !hasWordsBeside(code, pre) ? code : pre;
  const language = /language-([\w-]+)/.exec(code?.className ?? '')?.[1] ?? '';
  return { text: codeText(source, '\n').trimEnd(), language };
}

/** Pages have a button there that copies the code. */
function hasWordsBeside(code: Element, pre: Element): boolean {
  const shown = (element: Element) => {
    const copy = element.cloneNode(true) as Element;
    for (const button of copy.querySelectorAll('button')) button.remove();
    return copy.textContent.trim();
  };
  return shown(pre) !== shown(code);
}

/** No language takes the no-break spaces that keep an indentation in HTML. */
export function codeText(element: Element, lineBreak: string): string {
  return textWithBreaks(element, lineBreak).replaceAll('\u00a0', ' ');
}
