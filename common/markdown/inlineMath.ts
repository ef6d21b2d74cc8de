interface InlineFormula {
  readonly latex: string;
  /** Just behind the closing delimiter. */
  readonly end: number;
}

/**
 * Such a sign begins the name of a variable or a command, as in `$HOME/bin:$PATH`, `$list[$i]` and `$(pwd)/$(ls)`. No formula ends
 * like the text before it.
 */
const VARIABLE = /(?:[/:;,.=<>|&@"([]|(?<![\^_])[-+*])\$[_(]?[a-z]|\$\{/i;
/** Only a formula ends in a bar that it has begun itself, as `$|AB|$cm` does. A variable behind one is that of a pipe. */
const SIZE = /\|[^|]+\|$/;

/**
 * The formula that begins exactly at the position: `$…$` or `\(…\)`. Prices such as "$5 and $6" are none, nor are variables
 * and the addresses of cells, as in `$A$1:$B$5`.
 */
export function scanInlineMath(text: string, position: number): InlineFormula | undefined {
  return new InlineMathScanner(text).scan(position);
}

/** For many positions of one text: it reads on from no `\(` twice whose line has no `\)`. */
export class InlineMathScanner {
  /** Between these two there is no closing `\)`. */
  private openFrom = 0;
  private openTo = 0;

  constructor(private readonly text: string) {}

  scan(position: number): InlineFormula | undefined {
    const { text } = this;
    if (text[position] === '$') return isEscaped(text, position) ? undefined : this.scanDollars(position);
    const isParenthesis = text[position] === '\\' && text[position + 1] === '(';
    return isParenthesis && !isEscaped(text, position) ? this.scanParentheses(position) : undefined;
  }

  private scanDollars(position: number): InlineFormula | undefined {
    const { text } = this;
    const start = position + 1;
    if (text[position - 1] === '$' || !/[^\s$]/.test(text.charAt(start))) return undefined;

    let isLiteral = false;
    for (let at = start; at < text.length; at++) {
      const character = text.charAt(at);
      if (character === '\n' || character === '`') return undefined;
      if (character === '$' && !isLiteral) {
        const isPrice = /[\d$]/.test(text.charAt(at + 1));
        const isVariable = VARIABLE.test(text.slice(at - 2, at + 3)) && !SIZE.test(text.slice(start, at));
        const isNone =
          isPrice || isVariable || /\s/.test(text.charAt(at - 1)) || this.isInCells(position, at);
        return isNone ? undefined : this.take(start, at, 1);
      }
      isLiteral = character === '\\' && !isLiteral;
    }
    return undefined;
  }

  /** Whether the first sign belongs to a cell, and the second one may: of what is being typed, the end is yet to come. */
  private isInCells(opening: number, closing: number): boolean {
    const { text } = this;
    const before = text.slice(Math.max(0, opening - 4), opening);
    const after = text.slice(opening + 1, opening + 6);
    const isRow = /^\d/.test(after);
    if (isRow && /\$[A-Z]{1,3}$/.test(before)) return true;
    const isCell = /^[A-Z]{1,3}(?:\d|:\$)/.test(after) || (isRow && /[A-Z]$/.test(before));
    const isOperator = /[-+*/^=<>&:,;(!]/.test(text.charAt(closing - 1));
    return isCell && isOperator && /^[A-Z]?$/.test(text.charAt(closing + 1));
  }

  private scanParentheses(position: number): InlineFormula | undefined {
    const { text } = this;
    const start = position + 2;
    if (this.openFrom <= start && start < this.openTo) return undefined;

    let at = start;
    for (; at < text.length && text[at] !== '\n'; at++) {
      if (text[at] !== '\\') continue;
      if (text[at + 1] === ')') return at > start ? this.take(start, at, 2) : undefined;
      // The character behind a backslash neither closes nor escapes anything.
      if (text[at + 1] !== '\n') at++;
    }
    this.openFrom = start;
    this.openTo = at;
    return undefined;
  }

  private take(start: number, closing: number, delimiterLength: number): InlineFormula {
    return { latex: this.text.slice(start, closing), end: closing + delimiterLength };
  }
}

/** Whether an odd number of backslashes stands before the position. */
export function isEscaped(text: string, position: number): boolean {
  let start = position;
  while (text[start - 1] === '\\') start--;
  return (position - start) % 2 === 1;
}
