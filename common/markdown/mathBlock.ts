import type { MarkdownIt, StateBlock } from 'markdown-it';

/** No line between the two closes a formula, except the second one if it does. */
interface Search {
  readonly from: number;
  readonly to: number;
  readonly isClosed: boolean;
}

const searchesOfTexts = new WeakMap<StateBlock, Map<string, Search>>();

/** The rule for a formula that begins its line with `$$` or `\[` and ends with the line that ends in `$$` or `\]`. */
function readMathBlock(state: StateBlock, startLine: number, endLine: number, silent: boolean): boolean {
  const closer = findOpener(state, startLine);
  if (!closer) return false;
  const firstText = readLine(state, startLine).slice(2);
  const isOneLine = endsFormula(state, startLine, closer, 2);
  // A formula with text behind it belongs to a paragraph. As a block it would run on to the next formula.
  if (firstText.trimEnd().slice(0, -2).includes(closer)) return false;
  const lastLine = isOneLine ? startLine : findLastLine(state, startLine + 1, endLine, closer);
  if (lastLine === undefined) return false;

  const lines = [firstText];
  for (let line = startLine + 1; line <= lastLine; line++) lines.push(readLine(state, line));
  const latex = lines.join('\n').trimEnd().slice(0, -closer.length).trim();
  if (!latex) return false;
  if (silent) return true;

  const token = state.push('zezar_math_block', '', 0);
  token.block = true;
  token.content = latex;
  token.map = [startLine, lastLine + 1];
  state.line = lastLine + 1;
  return true;
}

/** Answers what closes the formula that begins in this line. */
function findOpener(state: StateBlock, line: number): string | undefined {
  if (lineOf(state.sCount, line) - state.blkIndent >= 4) return undefined;
  const start = startOf(state, line);
  if (state.src.startsWith('$$', start)) return '$$';
  const isBracket = state.src.startsWith('\\[', start) && !state.src.startsWith('\\[\\[', start);
  return isBracket ? '\\]' : undefined;
}

/** Remembers each search: many openers that nobody closes must not read on to the end one by one. */
function findLastLine(state: StateBlock, from: number, endLine: number, closer: string): number | undefined {
  const searches = searchesOfTexts.get(state) ?? new Map<string, Search>();
  searchesOfTexts.set(state, searches);
  const key = `${closer} ${state.blkIndent} ${endLine}`;
  let search = searches.get(key);
  if (!search || from < search.from || from > search.to) {
    search = searchLastLine(state, from, endLine, closer);
    searches.set(key, search);
  }
  return search.isClosed ? search.to : undefined;
}

function searchLastLine(state: StateBlock, from: number, endLine: number, closer: string): Search {
  let line = from;
  for (; line < endLine; line++) {
    const isOutside = !state.isEmpty(line) && lineOf(state.sCount, line) < state.blkIndent;
    if (isOutside) break;
    if (endsFormula(state, line, closer)) return { from, to: line, isClosed: true };
  }
  return { from, to: line, isClosed: false };
}

function endsFormula(state: StateBlock, line: number, closer: string, skipped = 0): boolean {
  const start = startOf(state, line) + skipped;
  const closerAt = state.skipSpacesBack(lineOf(state.eMarks, line), start) - closer.length;
  return closerAt >= start && state.src.startsWith(closer, closerAt) && state.src[closerAt - 1] !== '\\';
}

function readLine(state: StateBlock, line: number): string {
  return state.src.slice(startOf(state, line), lineOf(state.eMarks, line));
}

function startOf(state: StateBlock, line: number): number {
  return lineOf(state.bMarks, line) + lineOf(state.tShift, line);
}

function lineOf(marks: readonly number[], line: number): number {
  return marks[line] ?? 0;
}

export function addMathBlocks(md: MarkdownIt): void {
  md.block.ruler.before('fence', 'zezar_math_block', readMathBlock, {
    alt: ['paragraph', 'reference', 'blockquote', 'list'],
  });
}
