import { collapseSpaces } from '../../text/pastedText';
import { textWithBreaks } from './textWithBreaks';

export function codeSpan(element: Element): string {
  const code = collapseSpaces(codeText(element, ' '));
  if (code.trim() === '') return code;
  const fence = '`'.repeat(longestFenceIn(code) + 1);
  return fence.length === 1 ? fence + code + fence : `${fence} ${code} ${fence}`;
}

export function codeFence(pre: Element): string {
  const { text, language } = readCode(pre);
  const fence = '`'.repeat(Math.max(3, longestFenceIn(text) + 1));
  return `${fence}${language}\n${text}\n${fence}`;
}

/** The break that pages set behind the last line begins no other. */
export function readCode(pre: Element) {
  const [code, ...others] = pre.querySelectorAll('code');
  // Some pages put each line into an element of its own.
  const source = code && others.length === 0 ? code : pre;
  const language = /language-([\w-]+)/.exec(code?.className ?? '')?.[1] ?? '';
  return { text: codeText(source, '\n').trimEnd(), language };
}

/** Many pages lay code out as a table, with the numbers of the lines beside it. */
export function unwrapNumberedCode(content: DocumentFragment): void {
  for (const table of content.querySelectorAll('table')) {
    const rows = [...table.rows].map(({ cells }) => [...cells]);
    if (rows.length === 0 || !rows.every(isNumberedCode)) continue;
    const lines = rows.map(([...cells]) => codeText(cells.at(-1) ?? table, '\n').replace(/\n$/, ''));
    const code = document.createElement(table.closest('pre') ? 'span' : 'pre');
    code.textContent = lines.join('\n');
    table.replaceWith(code);
  }
}

function isNumberedCode(cells: readonly Element[]): boolean {
  const code = cells.at(-1);
  const isCode =
    code?.closest('pre') ||
    code?.querySelector('pre') ||
    /white-space:\s*pre(?![\w-])/.test(code?.getAttribute('style') ?? '');
  return Boolean(isCode) && cells.slice(0, -1).every(({ textContent }) => /^[\d\s]*$/.test(textContent));
}

/** No language takes the no-break spaces that keep an indentation in HTML. */
function codeText(element: Element, lineBreak: string): string {
  return textWithBreaks(element, lineBreak).replaceAll('\u00a0', ' ');
}

/** Code may hold backticks of its own: the ones around it must be more. */
function longestFenceIn(code: string): number {
  const runs = code.match(/`+/g) ?? [];
  return runs.reduce((longest, run) => Math.max(longest, run.length), 0);
}
