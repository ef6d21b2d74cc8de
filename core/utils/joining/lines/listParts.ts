import { beginsWithDate, isDate } from './likeness';
import type { Line } from './line';
import { beginsSection } from './parts';
import { createSectionFinder } from './sections';

/** A paragraph, list, table, quote or fenced block. */
export interface Part {
  /** What tells it from others that say the same. */
  readonly name: string;
  /** The first signs of a fenced block, or "|" for a table: its lines can't be those of anything else. */
  readonly kind: string;
  readonly isList: boolean;
  /** The one line above a list, or the heading above a text, which makes it another one than its like. */
  readonly head: string;
  /** The index of that line. */
  readonly above: number;
  /** The heading or date under which it stands, if it is a list or table or that is a date. Below another one it is another. */
  readonly section: string;
  readonly lines: readonly number[];
  readonly keys: readonly string[];
}

export function listParts(lines: readonly Line[]): Part[] {
  const parts: (number[] | undefined)[] = [];
  for (const [index, { part }] of lines.slice(0, -1).entries()) {
    const own = parts[part];
    if (own) own.push(index);
    else parts[part] = [index];
  }
  const findSection = createSectionFinder();
  let day = -1;
  return parts.flatMap((own = []) => {
    const [first, above] = [lines[own[0] ?? -1], lines[(own[0] ?? 0) - 1]];
    if (!first) return [];
    const kind = first.isFenced ? first.key.slice(0, 2) : first.key.startsWith('|') ? '|' : '';
    const isSection = beginsSection(first);
    const isList = first.content.marker !== '' && !isSection;
    const isBelowOne = above !== undefined && (lines[above.part] === above || first.parent === above);
    if (isSection) day = isDate(first.content.words) ? (own[0] ?? -1) : -1;
    const isHeaded = isBelowOne && first.key !== '' && (isList || (!isSection && beginsSection(above)));
    const place = isHeaded ? (own[0] ?? 0) - 1 : isSection || first.key === '' ? -1 : day;
    const head = lines[place]?.key ?? '';
    const under = findSection(first);
    const section = isList || kind === '|' || beginsWithDate(under) ? under : '';
    const keys = own.map((index) => lines[index]?.key ?? '');
    return {
      name: `${section}\n${kind}${head}\n${keys.join('\n')}`,
      kind,
      isList,
      head,
      above: place,
      section,
      lines: own,
      keys,
    };
  });
}

/** Where its own lines begin and end. Headings and fences tell nothing of what a table or a block is. */
export function findInside({ kind, keys: { length } }: Part): readonly [first: number, end: number] {
  if (length < 3 || kind === '') return [0, length];
  return kind === '|' ? [2, length] : [1, length - 1];
}
