/** A line that says something, with the blank ones above it. The last one says nothing, and only ends its text. */
export interface Line {
  readonly blanks: string;
  /** The index of the list item that it belongs to. */
  readonly parent: number | undefined;
  /** Blanks and the signs of quotes, beyond those that its parent asks for. Nothing for an item that begins in the line of another. */
  readonly indent: string | undefined;
  /** Of an item of a numbered list, or else "". */
  readonly number: string;
  readonly content: Content;
  /** What it is recognised by. */
  readonly key: string;
}

export interface Content {
  /** The bullet, or the sign behind the number. */
  readonly marker: string;
  readonly box: string;
  readonly words: string;
}

const BLANK = /^[\s>]*$/;
const INDENT = /^[ \t>]*/;
/** Many write "1、" or "1." without a blank, which the editor leaves to them. "1.5" is no item. */
const NUMBER = /^\d{1,9}(?=[.)、．](?!\d))/;
const SIGN = /^[.)、．]\s*/;
const BULLET = /^[-*+](?:\s+|$)/;
const BOX = /^\[[ xX]\](?:\s+|$)/;
/** What stands in an empty item, as in "2. 1. words". The editor writes that after Enter above the items of another one. */
const INNER_ITEM = /^(?:\d{1,9}[.)]|[-*+])[ \t]+(?![-*+\s]*$)/;
/** Below so many others it counts as text. A stranger's line can have thousands. */
const MOST_PARENTS = 50;
const FENCE = /^(?:`{3,}|~{3,})/;

export function readLines(text: string): Line[] {
  const lines: Line[] = [];
  let blanks = '';
  /** The items that the next line may belong to. Each says with what its lines begin. */
  const parents: { readonly index: number; readonly inside: string }[] = [];
  let fence: { readonly sign: string; readonly inside: string } | undefined;
  const readLine = (source: string, isInner = false) => {
    while (!source.startsWith(parents.at(-1)?.inside ?? '')) parents.pop();
    if (fence && !source.startsWith(fence.inside)) fence = undefined;
    const { index: parent, inside = '' } = parents.at(-1) ?? {};
    const [start = ''] = INDENT.exec(source) ?? [];
    const { number, ...item } = readItem(source.slice(start.length), fence !== undefined);
    const { marker, box } = item;
    const isOuter = marker && !box && parents.length < MOST_PARENTS && INNER_ITEM.test(item.words);
    const inner = isOuter ? item.words : '';
    const words = inner ? '' : item.words;
    const ownInside = start + ' '.repeat(measureMarker(number + marker));
    if (marker) parents.push({ index: lines.length, inside: ownInside });
    lines.push({
      blanks,
      parent,
      indent: isInner ? undefined : start.slice(inside.length),
      number,
      content: { marker, box, words },
      key: words || marker + box,
    });
    blanks = '';
    if (inner) readLine(ownInside + inner, true);

    const [ticks = ''] = FENCE.exec(words) ?? [];
    if (!fence && ticks)
      fence = { sign: ticks, inside: parents.at(-1)?.inside ?? start.replace(/[^>]*$/, '') };
    else if (fence && ticks.startsWith(fence.sign) && ticks === words.trimEnd()) fence = undefined;
  };
  for (const source of text === '' ? [] : text.split('\n')) {
    if (BLANK.test(source)) blanks += `${source}\n`;
    else readLine(source);
  }
  return [...lines, { ...END, blanks }];
}

const END = {
  parent: undefined,
  indent: '',
  number: '',
  content: { marker: '', box: '', words: '' },
  key: '',
};

/** In a block of code, nothing is an item. */
function readItem(text: string, isCode: boolean): Content & Pick<Line, 'number'> {
  if (isCode) return { number: '', marker: '', box: '', words: text };
  const [number = ''] = NUMBER.exec(text) ?? [];
  const [marker = ''] = (number ? SIGN : BULLET).exec(text.slice(number.length)) ?? [];
  const [box = ''] = (marker && BOX.exec(text.slice(number.length + marker.length))) || [];
  return { number, marker, box, words: text.slice(number.length + marker.length + box.length) };
}

/** Whether a number stands before the marker. */
export function followsNumber(marker: string): boolean {
  return SIGN.test(marker);
}

/** The width that the lines of an item leave free. Of more than four blanks all but one belong to the text behind them. */
function measureMarker(marker: string): number {
  const sign = marker.trimEnd();
  const blanks = marker.length - sign.length;
  return sign.length + (blanks > 4 ? 1 : blanks || 1);
}

export interface WrittenLine extends Pick<Line, 'blanks' | 'indent' | 'number' | 'content'> {
  readonly id: unknown;
  readonly parent: unknown;
}

export function writeLines(lines: readonly WrittenLine[]): string {
  const insides = new Map<unknown, string>();
  const written = lines.map((line, index) => {
    const { id, parent, blanks, indent = '', number, content } = line;
    const { marker, box, words } = content;
    const start = (insides.get(parent) ?? '') + indent;
    insides.set(id, start + (marker && ' '.repeat(measureMarker(number + marker))));
    const text = (beginsIn(lines[index - 1], line) ? '' : start) + number + marker + box + words;
    return blanks + text + (text && !beginsIn(line, lines[index + 1]) ? '\n' : '');
  });
  return written.join('').slice(0, -1);
}

/** Whether the line still has its place in the one above it. */
function beginsIn(above: WrittenLine | undefined, line: WrittenLine | undefined): boolean {
  if (!above || !line || line.indent !== undefined || line.blanks) return false;
  return above.id === line.parent && above.content.box + above.content.words === '';
}
