import type { Token } from 'markdown-it';
import type { ParseBlocks } from './createBlockParser';
import type { HiddenPieces } from './HiddenPieces';
import { InlineMathScanner, isEscaped } from './inlineMath';
import { replaceTableBlocks } from './replaceTableBlocks';

type Hiding = Pick<HiddenPieces, 'hideSpan' | 'hideBlock'>;

const HIDDEN_BLOCKS = new Set(['zezar_math_block', 'fence', 'code_block']);
/** The cells of a table row don't tell their lines, but the row does. */
const TEXT_BLOCKS = new Set(['inline', 'tr_open']);

/** Puts a word in the place of each piece that is no text. */
export function hideCodeAndMath(text: string, hidden: Hiding, parseBlocks: ParseBlocks): string {
  const lines = text.split('\n');
  const visible: string[] = [];
  let done = 0;
  const showUpTo = (line: number) => {
    for (; done < line; done++) visible.push(lines[done] ?? '');
  };
  for (const token of parseBlocks(text)) {
    const { type, map } = token;
    const isHidden = HIDDEN_BLOCKS.has(type);
    if (!map || map[0] < done || !(isHidden || TEXT_BLOCKS.has(type))) continue;
    showUpTo(map[0]);
    const end = isOpenToTheEnd(token, lines) ? lines.length : map[1];
    const block = lines.slice(map[0], end);
    visible.push(
      isHidden
        ? hidden.hideBlock({ text: block.join('\n'), isTable: false })
        : hideSpans(hideTables(block, hidden), hidden),
    );
    done = end;
  }
  showUpTo(lines.length);
  return visible.join('\n');
}

/** The parser doesn't count an empty last line, but whatever is put there belongs to a fence that nobody has closed. */
function isOpenToTheEnd({ type, map, content }: Token, lines: readonly string[]): boolean {
  if (type !== 'fence' || map?.[1] !== lines.length - 1 || lines.at(-1)?.trim() !== '') return false;
  const codeLines = content.split('\n').length - 1;
  return map[1] - map[0] === codeLines + 1;
}

function hideTables(lines: readonly string[], hidden: Hiding): string {
  return replaceTableBlocks(lines, (text) => hidden.hideBlock({ text, isTable: true })).join('\n');
}

/** Code spans and formulas never reach beyond their block, so the text is that of one block. */
function hideSpans(text: string, hidden: Hiding): string {
  const formulas = new InlineMathScanner(text);
  const findEnd = createCodeSpanFinder(text);
  const starts = /`+|\$|\\\(/g;
  let visible = '';
  let done = 0;
  for (let match = starts.exec(text); match; match = starts.exec(text)) {
    const [{ length }] = match;
    const start = match.index;
    if (isEscaped(text, start)) {
      starts.lastIndex = start + 1;
      continue;
    }
    const end = text[start] === '`' ? findEnd(start, length) : formulas.scan(start)?.end;
    if (end === undefined) continue;
    visible += text.slice(done, start) + hidden.hideSpan(text.slice(start, end));
    done = end;
    starts.lastIndex = end;
  }
  return visible + text.slice(done);
}

/** A code span ends with as many backticks as it begins with. */
function createCodeSpanFinder(text: string): (start: number, length: number) => number | undefined {
  const runs = new Map<number, number[]>();
  for (const { index, 0: run } of text.matchAll(/`+/g)) {
    const starts = runs.get(run.length);
    if (starts) starts.push(index);
    else runs.set(run.length, [index]);
  }
  for (const starts of runs.values()) starts.reverse();
  return (start, length) => {
    const starts = runs.get(length);
    // Spans are asked for from left to right, so what lies behind is never needed again.
    while (starts?.length && (starts.at(-1) ?? 0) <= start) starts.pop();
    const closing = starts?.at(-1);
    return closing === undefined ? undefined : closing + length;
  };
}
