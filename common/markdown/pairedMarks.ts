/** Both patterns are global ones. */
export interface PairedMarks {
  readonly opening: RegExp;
  readonly closing: RegExp;
}

/**
 * Takes away each opening mark together with the next closing one. One expression for the whole pair would look for the
 * end of each mark that was never closed; here the first of them ends the search.
 */
export function removePairedMarks(text: string, { opening, closing }: PairedMarks): string {
  let result = '';
  let done = 0;
  for (;;) {
    const open = find(opening, text, done);
    if (!open) break;
    const start = open.index + open[0].length;
    const close = find(closing, text, start + 1);
    if (!close) break;
    result += text.slice(done, open.index) + text.slice(start, close.index);
    done = close.index + close[0].length;
  }
  return result + text.slice(done);
}

function find(pattern: RegExp, text: string, from: number): RegExpExecArray | null {
  pattern.lastIndex = from;
  return pattern.exec(text);
}
