/**
 * Finds the parenthesis that closes the given one in the same line. Ask from left to right: a line is read once, however
 * many of its parentheses stay open.
 */
export function createParenthesisFinder(text: string): (opening: number) => number | undefined {
  let closings = new Map<number, number>();
  let readTo = 0;
  return (opening) => {
    if (opening >= readTo) {
      const lineEnd = text.indexOf('\n', opening);
      readTo = lineEnd < 0 ? text.length : lineEnd;
      closings = matchParentheses(text, opening, readTo);
    }
    return closings.get(opening);
  };
}

function matchParentheses(text: string, start: number, end: number): Map<number, number> {
  const closings = new Map<number, number>();
  const open: number[] = [];
  for (let at = start; at < end; at++) {
    if (text[at] === '\\') at++;
    else if (text[at] === '(') open.push(at);
    else if (text[at] === ')') {
      const opening = open.pop();
      if (opening !== undefined) closings.set(opening, at);
    }
  }
  return closings;
}
