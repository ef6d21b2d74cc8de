/** A line that says something, with the blank ones above it. The last one says nothing, and only ends its text. */
export interface Line {
  readonly blanks: string;
  /** The index of the list item that it belongs to. */
  readonly parent: number | undefined;
  /** Blanks and the signs of quotes, beyond those that its parent asks for. */
  readonly indent: string;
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
const FENCE = /^(?:`{3,}|~{3,})/;

export function readLines(text: string): Line[] {
  const lines: Line[] = [];
  let blanks = '';
  /** The items that the next line may belong to. Each says with what its lines begin. */
  const parents: { readonly index: number; readonly inside: string }[] = [];
  let fence: { readonly sign: string; readonly inside: string } | undefined;
  for (const source of text === '' ? [] : text.split('\n')) {
    if (BLANK.test(source)) {
      blanks += `${source}\n`;
      continue;
    }
    while (!source.startsWith(parents.at(-1)?.inside ?? '')) parents.pop();
    if (fence && !source.startsWith(fence.inside)) fence = undefined;
    const { index: parent, inside = '' } = parents.at(-1) ?? {};
    const [start = ''] = INDENT.exec(source) ?? [];
    const { number, ...content } = readItem(source.slice(start.length), fence !== undefined);
    const { marker, box, words } = content;
    if (marker)
      parents.push({ index: lines.length, inside: start + ' '.repeat(measureMarker(number + marker)) });
    lines.push({
      blanks,
      parent,
      indent: start.slice(inside.length),
      number,
      content,
      key: words || marker + box,
    });
    blanks = '';

    const [ticks = ''] = FENCE.exec(words) ?? [];
    if (!fence && ticks)
      fence = { sign: ticks, inside: parents.at(-1)?.inside ?? start.replace(/[^>]*$/, '') };
    else if (fence && ticks.startsWith(fence.sign) && ticks === words.trimEnd()) fence = undefined;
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
  const written = lines.map(({ id, parent, blanks, indent, number, content: { marker, box, words } }) => {
    const start = (insides.get(parent) ?? '') + indent;
    insides.set(id, start + (marker && ' '.repeat(measureMarker(number + marker))));
    const text = start + number + marker + box + words;
    return blanks + (text && `${text}\n`);
  });
  return written.join('').slice(0, -1);
}
