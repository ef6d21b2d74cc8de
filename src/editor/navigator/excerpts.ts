import { ZERO_WIDTH_SPACE } from '../../markdown/normalise/blanks';
import { toPlainLine } from '../links/previewLines';

/** The longest label that a bookmark takes from the text. */
export const HEADING_TITLE_MAX = 80;

const CONTEXT_LENGTH = 28;
/** How much of its beginning still finds a passage whose end was rewritten. */
const BEGINNING = { longest: 24, shortest: 6 };

export interface BookmarkDraft {
  readonly label: string;
  /** What the place is found by. */
  readonly anchorText: string;
}

interface Snippet {
  readonly before: string;
  readonly mid: string;
  readonly after: string;
}

export function collapseWhitespace(text: string): string {
  return text.replaceAll(ZERO_WIDTH_SPACE, '').replace(/\s+/g, ' ').trim();
}

/** The first line that says anything, short enough for a label. */
export function firstLineExcerpt(text: string): string {
  const line = text.split('\n').find((one) => collapseWhitespace(one) !== '') ?? '';
  return collapseWhitespace(line).slice(0, HEADING_TITLE_MAX);
}

/**
 * The place of selected words, if there are any. They find it again where they stand there first and name no other line,
 * otherwise with the rest of their line, or by its beginning.
 */
export function selectedPlace(text: string, from: number, end: number): BookmarkDraft | null {
  // A selection often begins at the end of the line before.
  const start = end - text.slice(from, end).trimStart().length;
  const label = firstLineExcerpt(text.slice(start, end));
  const lineStart = text.lastIndexOf('\n', start - 1) + 1;
  const lineEnd = start + text.slice(start).search(/\n|$/);
  const later = text.slice(lineEnd).split('\n');
  const isHere = (anchor: string) =>
    !text.slice(0, lineStart).includes(anchor) &&
    !later.some((line) => line.includes(anchor) && toPlainLine(line) === anchor);
  const longer = [start, lineStart].map((at) => firstLineExcerpt(text.slice(at, lineEnd)));
  return label ? { label, anchorText: [label, ...longer].find(isHere) ?? label } : null;
}

export function textContainsSnippet(text: string, snippet: string): boolean {
  if (!text || !snippet) return false;
  const beginning = snippet.slice(0, BEGINNING.longest);
  return text.includes(snippet) || (beginning.length >= BEGINNING.shortest && text.includes(beginning));
}

/** A match with some of the text on both sides. */
export function snippetAround(text: string, index: number, length: number): Snippet {
  const start = Math.max(0, index - CONTEXT_LENGTH);
  const end = index + length + CONTEXT_LENGTH;
  return {
    before: (start > 0 ? '…' : '') + text.slice(start, index),
    mid: text.slice(index, index + length),
    after: text.slice(index + length, end) + (end < text.length ? '…' : ''),
  };
}
