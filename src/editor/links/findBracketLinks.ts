import { createParenthesisFinder } from '../../markdown/normalise/createParenthesisFinder';

export type Span = readonly [start: number, end: number];

/** `[label]: address "title"`, whose address and title may stand in the next lines. */
const DEFINITION = /^[ \t>]*\[((?!\^)[^[\]\n]+)\]:[ \t]*(?:\r?\n)?.*(?:\r?\n[ \t]*["'(].*["')][ \t]*$)?/gm;
/** What a bracket may be, and the empty line at which all open ones are given up. */
const BRACKETS = /\\.|[[\]]|\n[ \t\r]*\n/g;
const TARGET_OVER_LINES = /\((?:[^()\n]|\n(?!\s*\n))*\)/y;
const REFERENCE = /\[([^[\]\n]*)\]/y;

/** Where links, pictures and the definitions of links stand, with their labels. The places may overlap. */
export function findBracketLinks(text: string): readonly Span[] {
  const definitions = [...text.matchAll(DEFINITION)];
  const defined = new Set(definitions.map(([, label = '']) => toKey(label)));
  const spans = definitions.map(({ index, 0: found }): Span => [index, index + found.length]);
  const findClosing = createParenthesisFinder(text);

  const findEnd = (start: number, behind: number): number | undefined => {
    if (text[behind] === '(') {
      const closing = findClosing(behind);
      return closing === undefined ? matchAt(TARGET_OVER_LINES, text, behind)?.end : closing + 1;
    }
    if (defined.size === 0) return undefined;
    const reference = matchAt(REFERENCE, text, behind);
    if (reference && defined.has(toKey(reference.label))) return reference.end;
    return defined.has(toKey(text.slice(start + 1, behind - 1))) ? behind : undefined;
  };

  let open: number[] = [];
  for (const { index, 0: mark } of text.matchAll(BRACKETS)) {
    if (mark === '[') open.push(index);
    else if (mark.startsWith('\n')) open = [];
    const start = mark === ']' ? open.pop() : undefined;
    const end = start === undefined ? undefined : findEnd(start, index + 1);
    if (start !== undefined && end !== undefined) spans.push([start, end]);
  }
  return spans;
}

function matchAt(pattern: RegExp, text: string, position: number) {
  pattern.lastIndex = position;
  const match = pattern.exec(text);
  return match ? { label: match[1] ?? '', end: pattern.lastIndex } : undefined;
}

function toKey(label: string): string {
  return label.trim().replace(/\s+/g, ' ').toLowerCase();
}
