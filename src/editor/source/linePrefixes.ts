import { readBox } from '../../../common/markdown/readBox';

/** A line of Markdown, parted into its indentation, the mark of its block and its words. */
interface Line {
  readonly text: string;
  readonly indent: number;
  readonly mark: string;
  readonly rest: string;
  /** Blank lines, those of tables and code, and those that go on an item are no lines to the user. */
  readonly isOwn: boolean;
}

const LINE = /^([ \t]*)(#{1,6}\s|>(?:\s|$)|(?:[-*+]|\d+[.)])\s(?:\[[ xX]\]\s)?)?(.*)$/;
const ITEM = /^(?:[-*+]|\d+[.)])\s/;
/** It draws a plain line below it into itself. */
const ITEM_ABOVE = /^\s*(?:[-*+]|\d+[.)])\s+\S|^\s+\S/;
/** A plain line draws it into itself: only the first number begins a list there. */
const LATER_ITEM = /^\s*(?!1[.)])\d+[.)]\s/;
export const FENCE = /^\s*(?:```|~~~)/;

/**
 * Gives lines a block prefix, or takes it away when all have one of its kind. Ticks and levels stay. `above` and `below` are the
 * lines around them.
 */
export function switchPrefix(source: string, prefix: string, above = '', below = ''): string {
  const texts = source.split('\n');
  if (texts.every((text) => text.startsWith('>'))) {
    const inner = texts.map((text) => text.replace(/^> ?/, '')).join('\n');
    return /^(?:> )?$/.test(prefix)
      ? inner
      : switchPrefix(inner, prefix).replace(/^/gm, '> ').replace(/ $/gm, '');
  }
  if (prefix === '> ') return source === '' ? prefix : quoteLines(source);
  const lines = readLines(texts);
  const kind = kindOf(prefix);
  const isList = ITEM.test(prefix);
  const own = lines.filter(({ isOwn }) => isOwn);
  const others = own.filter(({ mark }) => kindOf(mark) !== 'task');
  // Only a task has a tick and a todo: it stays one where other lines were meant.
  const isForTasks = kind === 'task' || others.every(({ mark }) => mark === '' && prefix === '');
  const meant = new Set(isForTasks ? own : others);
  const isOff = [...meant].every(({ mark }) => kindOf(mark) === kind);
  if (isList && !isOff) return makeItems(lines, meant, prefix);
  const added = isOff ? '' : prefix;
  const isChanged = (line: Line) => meant.has(line) && (added || line.mark);
  return lines
    .map((line, index) => {
      if (!isChanged(line)) return line.text;
      if (added) return added + line.rest;
      const upper = lines[index - 1];
      const isBelowItem = ITEM_ABOVE.test(upper ? (isChanged(upper) ? '' : upper.text) : above);
      const lower = lines[index + 1];
      const isAboveItem = LATER_ITEM.test(lower ? (isChanged(lower) ? '' : lower.text) : below);
      return (isBelowItem ? '\n' : '') + line.rest + (isAboveItem ? '\n' : '');
    })
    .join('\n');
}

/** Lines as one quote. What they are stays within it. */
export function quoteLines(source: string): string {
  return source
    .split('\n')
    .map((line) => (line.startsWith('>') ? line : `> ${line}`.trimEnd()))
    .join('\n');
}

function readLines(texts: readonly string[]): Line[] {
  let isInCode = false;
  let isInItem = false;
  return texts.map((text) => {
    const [, indent = '', mark = '', rest = ''] = LINE.exec(text) ?? [];
    const isFence = FENCE.test(text);
    const isCode = isInCode || isFence;
    if (isFence) isInCode = !isInCode;
    const goesOn = isInItem && indent !== '' && mark === '';
    if (text.trim() !== '' && !goesOn) isInItem = ITEM.test(mark);
    const isRow = /^\s*\|/.test(text);
    const isOwn = !isRow && (texts.length === 1 || !(isCode || goesOn || rest.trim() === ''));
    return { text, indent: indent.replaceAll('\t', '    ').length, mark, rest, isOwn };
  });
}

function kindOf(mark: string): string {
  if (mark.includes('[')) return 'task';
  if (/^\d/.test(mark)) return 'numbers';
  return mark.replace(/^[*+]/, '-');
}

interface Level {
  /** The columns where the words of its last item began, and where they begin now. */
  readonly from: number;
  readonly to: number;
  readonly count: number;
}

/** What stands below an item moves along with its words, or it would belong to no item any more. */
function makeItems(lines: readonly Line[], meant: ReadonlySet<Line>, prefix: string): string {
  const levels: Level[] = [];
  return lines
    .map((line) => {
      const { text, indent, mark, rest, isOwn } = line;
      const bullet = ITEM.exec(mark)?.[0].length ?? 0;
      const column = bullet || !isOwn ? indent : 0;
      if (!isOwn) {
        const item = levels.findLast(({ from }) => from <= column);
        return item && text.trim() ? ' '.repeat(column + item.to - item.from) + text.trimStart() : text;
      }
      let count = 1;
      while (column < (levels.at(-1)?.from ?? 0)) count = (levels.pop()?.count ?? 0) + 1;
      const parent = levels.at(-1);
      const start = parent ? column + parent.to - parent.from : column;
      // A task that stays, or is to be one, keeps its tick.
      const isKept = kindOf(mark) === 'task' && (kindOf(prefix) === 'task' || !meant.has(line));
      const box = !isKept && kindOf(prefix) === 'task' ? readBox(rest) : undefined;
      const added = box?.isTicked ? prefix.replace('[ ]', '[x]') : prefix.replace(/^1/, String(count));
      const marked = isKept ? mark : added;
      const width = ITEM.exec(marked)?.[0].length ?? 0;
      levels.push({ from: column + (bullet || 2), to: start + width, count: isKept ? count - 1 : count });
      return ' '.repeat(start) + marked + rest.slice(box?.length ?? 0);
    })
    .join('\n');
}
