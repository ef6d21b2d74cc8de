import { isDate } from './likeness';
import type { Line } from './line';
import { readValue } from './numbers';

export const HEADING = /^#{1,6}[ \t]+/;
const RULE = /^(?:-{3,}|\*{3,}|_{3,})\s*$/;

/** Whether the marker is that of a list in Markdown, which can have an empty item. */
export function isListed(marker: string): boolean {
  return /^(?:[-*+]|\0[.)])(?:\s|$)/.test(marker);
}

/** A rule, a heading, or a date that stands for one. */
export function beginsSection({ content: { marker, words } }: Pick<Line, 'content'>): boolean {
  return HEADING.test(marker) || (marker === '' && (RULE.test(words) || isDate(words)));
}

type Standing = Pick<Line, 'parent' | 'indent' | 'content'>;

/** Whether a line belongs to the same paragraph, list, table or quote as the last one beside it. */
export function goesOn(elder: Line, line: Standing & Pick<Line, 'blanks'>, isFirst: boolean): boolean {
  const kind = describeKind(line);
  if (elder.isFenced || kind === '' || kind !== describeKind(elder)) return false;
  if (kind === 'quote') return /^(?:.*>.*\n)*$/.test(line.blanks);
  if (line.blanks === '') return true;
  // Between the items of such a list stands text.
  const isInterrupted = isFirst && readValue(elder.number) > 1;
  return isListed(line.content.marker) && !isInterrupted && line.blanks.split('\n').length < 3;
}

/** Nothing for what always stands alone. */
export function describeKind({ parent, indent, content }: Standing): string {
  if (parent === undefined && indent?.includes('>')) return 'quote';
  if (beginsSection({ content })) return '';
  if (content.marker) return content.marker.trim().slice(0, 2);
  return content.words.startsWith('|') ? 'table' : 'text';
}
