/*
 * Wraps the standard block rules for link definitions and tables, and adds a rule for lines that
 * begin with ":::". The wrappers let the standard rule decide first and act only when it has
 * matched: a definition, which would leave no token, gets one with its source, and a table row
 * gets back the cells that were cut off. Definitions and colon lines get their tokens in the same
 * way, with the source as content and the line range as `map`.
 */
import MarkdownItParser, { type MarkdownIt, type StateBlock } from 'markdown-it';
import { TABLE_BLOCK_END, TABLE_BLOCK_START } from '../../../../common/markdown/tableBlocks';

type BlockRule = (state: StateBlock, startLine: number, endLine: number, silent: boolean) => boolean;

/** Gives tokens to what a parser for showing would pass over, since here all of it is written back. */
export function keepSourcePlugin(md: MarkdownIt): void {
  md.block.ruler.at('reference', keepDefinition(standardRule('reference')));
  // `at` also replaces the list of blocks that the rule may interrupt. Without naming them again,
  // a table could no longer follow directly on a paragraph's lines.
  md.block.ruler.at('table', keepSurplusCells(standardRule('table')), { alt: ['paragraph', 'reference'] });
  md.block.ruler.before('fence', 'colon_lines', readColonLines, {
    alt: ['paragraph', 'reference', 'blockquote', 'list'],
  });
}

function standardRule(name: string): BlockRule {
  // The ruler hands out its rules only as a list of the enabled ones, so a fresh parser with a
  // single rule enabled gives just that function.
  const { ruler } = new MarkdownItParser().block;
  ruler.enableOnly(name);
  const [rule] = ruler.getRules('');
  if (!rule) throw new Error(`No Markdown rule "${name}"`);
  return rule;
}

function keepDefinition(rule: BlockRule): BlockRule {
  return (state, startLine, endLine, silent) => {
    if (!rule(state, startLine, endLine, silent)) return false;
    // A silent call only asks whether the rule matches and must leave no token. After a real one,
    // `state.line` is the line below the definition.
    if (!silent) pushLines(state, 'definition', startLine, state.line);
    return true;
  };
}

/** Cells beyond the header's count, mostly from a "|" that nobody escaped, join the last one. */
function keepSurplusCells(rule: BlockRule): BlockRule {
  return (state, startLine, endLine, silent) => {
    const first = state.tokens.length;
    if (!rule(state, startLine, endLine, silent)) return false;
    let cells: string[] = [];
    let column = 0;
    for (const [index, token] of state.tokens.slice(first).entries()) {
      if (token.type === 'tr_open' && token.map) {
        cells = splitRow(readLine(state, token.map[0]));
        column = 0;
      }
      if (token.type !== 'inline') continue;
      // After the text of a cell come its closing token and then, for the last cell, that of the
      // row.
      const isLast = state.tokens[first + index + 2]?.type === 'tr_close';
      const surplus = cells.slice(column + 1).join('');
      // Under a header of two columns, `| a | b | c |` has " c " left over at column 1, so the
      // content of that cell becomes "b | c".
      if (isLast && surplus.trim()) token.content = cells.slice(column).join('|').trim();
      column += 1;
    }
    return true;
  };
}

function splitRow(line: string): string[] {
  return line
    .replace(/^\||(?<!\\)\|$/g, '')
    .split(/(?<!\\)\|/)
    .map((cell) => cell.replaceAll('\\|', '|'));
}

/** The line that opens or closes a container, whose content is edited like any other; or a whole table block. */
function readColonLines(state: StateBlock, startLine: number, endLine: number, silent: boolean): boolean {
  const start = (state.bMarks[startLine] ?? 0) + (state.tShift[startLine] ?? 0);
  const isCode = (state.sCount[startLine] ?? 0) - state.blkIndent >= 4;
  if (isCode || !state.src.startsWith(':::', start)) return false;
  if (silent) return true;

  let last = startLine;
  if (readLine(state, startLine) === TABLE_BLOCK_START) {
    while (last < endLine && !state.isEmpty(last) && readLine(state, last) !== TABLE_BLOCK_END) last++;
    // Without an end line before the next blank line or the end of the range, only the first line
    // is taken.
    if (last === endLine || state.isEmpty(last)) last = startLine;
  }
  state.line = last + 1;
  pushLines(state, 'colon_lines', startLine, state.line);
  return true;
}

function readLine(state: StateBlock, line: number): string {
  return state.src.slice(state.bMarks[line], state.eMarks[line]).trim();
}

function pushLines(state: StateBlock, type: string, from: number, to: number): void {
  const token = state.push(type, '', 0);
  token.map = [from, to];
  token.content = state.getLines(from, to, state.blkIndent, false);
}
