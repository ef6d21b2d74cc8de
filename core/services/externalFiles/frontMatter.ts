import { holdsFields } from '../../../common/markdown/holdsFields';
import { onWritersClock, readTime } from '../../utils/time/timeText';
import { unquote } from '../../utils/unquote';

interface Fields {
  /** Null when there is none. */
  readonly title: string | null;
  readonly tags: readonly string[] | null;
  /** The date as it is written. */
  readonly created: string | null;
}

interface FrontMatter extends Fields {
  /** The text behind the front matter. */
  readonly body: string;
}

/** Two lines of hyphens with at least one line between them, at the very start. */
const BLOCK = /^---[ \t]*\n(?!---[ \t]*(?:\n|$))([\s\S]*?)\n---[ \t]*(?:\n|$)/;

/** Reads what an import can use. Expects line feeds. */
export function parseFrontMatter(text: string): FrontMatter {
  const [block = '', lines = ''] = BLOCK.exec(text) ?? [];
  if (!holdsFields(lines)) return { ...readFields([]), body: text };
  return { ...readFields(lines.split('\n')), body: text.slice(block.length) };
}

function readFields(lines: readonly string[]): Fields {
  let title: string | null = null;
  let tags: readonly string[] | null = null;
  let created: string | null = null;
  for (const [index, line] of lines.entries()) {
    const [, key = '', rest = ''] = /^([a-z_][\w-]*):(.*)$/i.exec(line) ?? [];
    const value = rest.trim();
    if (/^tags?$/i.test(key)) tags = readTags(value || readListBelow(lines, index));
    if (/^title$/i.test(key)) title = withoutQuotes(value);
    if (/^(created|date)$/i.test(key)) created ??= readDate(value);
  }
  return { title, tags, created };
}

function readListBelow(lines: readonly string[], index: number): string[] {
  const items: string[] = [];
  for (let below = index + 1; below < lines.length; below++) {
    const [, item] = /^\s*-\s+(.*)$/.exec(lines[below] ?? '') ?? [];
    if (item === undefined) break;
    items.push(item);
  }
  return items;
}

function readTags(value: string | readonly string[]): string[] {
  return splitTags(value)
    .map((tag) => withoutQuotes(tag).replace(/^#/, ''))
    .filter((tag) => tag !== '');
}

function splitTags(value: string | readonly string[]): readonly string[] {
  if (typeof value !== 'string') return value;
  return /^\[.*\]$/.test(value) ? value.slice(1, -1).split(',') : value.split(/[,，\s]+/);
}

function readDate(value: string): string | null {
  const date = withoutQuotes(value);
  return Number.isNaN(readTime(date).getTime()) ? null : onWritersClock(date);
}

/** One without a partner goes as well: the other may stand in the next tag. */
function withoutQuotes(value: string): string {
  const text = value.trim();
  const unquoted = unquote(text);
  return unquoted === text ? text.replace(/^["'](?=[^"']*$)|(?<=^[^"']*)["']$/g, '') : unquoted;
}
