import { isEscaped } from '../../../common/markdown/inlineMath';

/** Deeper nesting is no link. The limit also keeps the search linear in hostile text. */
const MAX_NESTED_PARENTHESES = 32;

/**
 * Each `[label](target)`, or `![label](target)` for images. Of links inside each other the inner one counts. `render` is
 * given the target without the angle brackets that it may stand in.
 */
export function replaceMarkdownLinks(
  text: string,
  mark: '[' | '![',
  render: (label: string, target: string) => string,
): string {
  let openings: number[] = [];
  let result = '';
  let done = 0;
  for (let at = 0; at < text.length; at++) {
    const character = text[at];
    if (character === '\\') at++;
    else if (character === '[') openings.push(at + 1);
    else if (character === ']') {
      const labelStart = openings.pop();
      if (labelStart === undefined || text[at + 1] !== '(' || !text.endsWith(mark, labelStart)) continue;
      if (isEscaped(text, labelStart - mark.length)) continue;
      const targetEnd = findTargetEnd(text, at + 2);
      if (targetEnd < 0) continue;

      result += text.slice(done, labelStart - mark.length);
      result += render(text.slice(labelStart, at), readTarget(text.slice(at + 2, targetEnd)));
      done = targetEnd + 1;
      at = targetEnd;
      openings = [];
    }
  }
  return result + text.slice(done);
}

function readTarget(text: string): string {
  const target = text.trim();
  return /^<([^<>]*)>/.exec(target)?.[1] ?? target;
}

/** Where the parenthesis stands that closes the target, on the same line; -1 without one. */
function findTargetEnd(text: string, start: number): number {
  let isQuoted = text[start] === '<';
  let depth = 0;
  for (let at = isQuoted ? start + 1 : start; at < text.length; at++) {
    const character = text[at];
    if (character === '\n') return -1;
    if (character === '\\') at++;
    else if (isQuoted) {
      if (character === '<') return -1;
      isQuoted = character !== '>';
    } else if (character === '(') {
      if (++depth > MAX_NESTED_PARENTHESES) return -1;
    } else if (character === ')' && depth-- === 0) return at;
  }
  return -1;
}
