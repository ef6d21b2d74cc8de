import { createFenceFinder, type Fence } from './fences';
import type { Content, Line } from './line';
import { readNumber, writeMarker } from './numbers';
import { goesOn, HEADING, isListed } from './parts';

const BLANK = /^[\s>]*$/;
const INDENT = /^[ \t>]*/;
const BULLET = /^[-*+](?:\s+|$)/;
const BOX = /^\[[ xX]\](?:\s+|$)/;
/** What stands in an empty item, as in "2. 1. words". The editor writes that after Enter above the items of another one. */
const INNER_ITEM = /^(?:\d{1,9}[.)]|[-*+])[ \t]+(?![-*+\s]*$)/;
/** Below so many others it counts as text. A stranger's line can have thousands. */
const MOST_PARENTS = 50;

/** An item that the next line may belong to. */
interface Parent {
  readonly line: Line;
  readonly start: string;
  /** With what its lines begin, unless that is a tab. */
  readonly inside: string;
}

interface OpenFence extends Fence {
  readonly part: number;
  readonly parent: Parent | undefined;
  readonly quote: string;
}

export function readLines(text: string): Line[] {
  const sources = text === '' ? [] : text.split('\n');
  const reader = new Reader(sources);
  for (const [at, source] of sources.entries()) reader.read(source, at);
  return reader.end();
}

class Reader {
  private readonly lines: Line[] = [];
  private blanks = '';
  private readonly parents: Parent[] = [];
  /** A callout can hold code. */
  private readonly fences: OpenFence[] = [];
  /** The last line in each item. */
  private readonly elders = new Map<Line | undefined, Line>();
  private readonly findFence: ReturnType<typeof createFenceFinder>;

  constructor(sources: readonly string[]) {
    this.findFence = createFenceFinder(sources);
  }

  read(source: string, at: number): void {
    if (BLANK.test(source)) this.blanks += `${source}\n`;
    else this.readLine(source, at, false);
  }

  end(): Line[] {
    const [id, part] = [this.lines.length, this.lines.length];
    return [...this.lines, { ...END, id, part, blanks: this.blanks }];
  }

  private readLine(source: string, at: number, isInner: boolean): void {
    this.leave(source);
    const { lines, parents, fences, blanks } = this;
    const [owner, fence] = [parents.at(-1), fences.at(-1)];
    const parent = owner?.line;
    const [start = ''] = INDENT.exec(source) ?? [];
    const text = source.slice(start.length);
    const { number, ...item } = readItem(text, fence?.isRaw === true);
    const { marker, box } = item;
    const isItem = marker !== '' && !HEADING.test(marker);
    const isOuter = isItem && !box && parents.length < MOST_PARENTS && INNER_ITEM.test(item.words);
    const words = isOuter ? '' : item.words;
    const above = owner && (source.startsWith(owner.inside) ? owner.inside : owner.start);
    const indent = isInner ? undefined : start.slice(above?.length);

    const id = lines.length;
    const content = { marker, box, words };
    const elder = this.elders.get(parent);
    const isSamePart =
      elder && goesOn(elder, { blanks, parent, indent, content }, lines[elder.part] === elder);
    const part = fences[0]?.part ?? (isSamePart ? elder.part : id);
    const opened = fence?.isRaw ? undefined : this.findFence(words, at);
    const isFenced = fence !== undefined || opened !== undefined;
    const key = words || (isListed(marker) ? writeMarker(marker, number).trimEnd() + box : text);
    const line = { id, blanks, parent, indent, number, content, key, part, isFenced };
    lines.push(line);
    this.elders.set(parent, line);
    this.blanks = '';

    const inside = start + ' '.repeat(measureMarker(writeMarker(marker, number)));
    if (isItem) parents.push({ line, start, inside });
    if (isOuter) this.readLine(inside + item.words, at, true);
    else if (fence?.closer.test(words)) fences.pop();
    else if (opened)
      fences.push({ ...opened, part, parent: parents.at(-1), quote: start.replace(/[^>]*$/, '') });
  }

  /** What a line doesn't belong to any more. */
  private leave(source: string): void {
    const { parents, fences } = this;
    const isBelow = ({ start, inside }: Parent) =>
      source.startsWith(inside) || source.startsWith(`${start}\t`);
    while (parents.length > 0 && !isBelow(parents.at(-1) as Parent)) parents.pop();
    const isWithin = ({ parent, quote }: OpenFence) =>
      parent ? parents.includes(parent) : source.startsWith(quote);
    while (fences.length > 0 && !isWithin(fences.at(-1) as OpenFence)) fences.pop();
  }
}

const END = {
  parent: undefined,
  indent: '',
  number: '',
  content: { marker: '', box: '', words: '' },
  key: '',
  isFenced: false,
};

/** In a block of code, nothing is an item. */
function readItem(text: string, isCode: boolean): Content & Pick<Line, 'number'> {
  if (isCode) return { number: '', marker: '', box: '', words: text };
  const [heading = ''] = HEADING.exec(text) ?? [];
  const item = text.slice(heading.length);
  const { number = '', marker = (!heading && BULLET.exec(item)?.[0]) || '' } = readNumber(item) ?? {};
  const rest = item.slice(writeMarker(marker, number).length);
  const [box = ''] = (marker && BOX.exec(rest)) || [];
  return { number, marker: heading + marker, box, words: rest.slice(box.length) };
}

/** The width that the lines of an item leave free. Of more than four blanks all but one belong to the text behind them. */
export function measureMarker(marker: string): number {
  const sign = marker.trimEnd();
  const blanks = marker.length - sign.length;
  return sign.length + (blanks > 4 ? 1 : blanks || 1);
}
