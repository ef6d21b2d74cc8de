import { format } from 'date-fns';
import { cutText } from '../../../../common/cutText';
import { escapeInline } from '../../../../common/markdown/plainText';
import { withoutFrontMatter } from '../../../../common/markdown/withoutFrontMatter';
import { withoutEscapes } from '../../../markdown/text/typedText';
import { timelinePreviewText } from '../model/noteMedia';
import type { TimelineItem } from '../model/timelineItem';

export const LABEL_LENGTH = 14;

/** What a notice calls a record. */
export function shortLabel({ title, body }: TimelineItem): string {
  return cutText(title || body, LABEL_LENGTH) || '这条记录';
}

export function firstLine(text: string): string {
  const [line = ''] = text.trim().split('\n');
  return cutText(line.trim(), 200);
}

export function mergeNoteTitle(time: number): string {
  return format(time, 'M月d日 记录');
}

interface DayEntry {
  readonly time: number;
  /** "" for a note without one. */
  readonly title: string;
  readonly content: string;
}

export function mergeSectionsMarkdown(entries: readonly DayEntry[]): string {
  // A note with empty content leaves its heading alone, since empty parts are dropped before the
  // blank lines are put between them.
  return entries
    .flatMap(({ time, title, content }) => [
      `### ${format(time, 'HH:mm')} ${escapeInline(title)}`.trim(),
      content.trim(),
    ])
    .filter(Boolean)
    .join('\n\n');
}

/** The words of a todo that is made of a note, and in its description what they leave out. */
export function todoTextsOf(
  title: string,
  content: string,
): { readonly content: string; readonly description: string } {
  const text = withoutFrontMatter(content);
  // This cut holds only while withoutFrontMatter returns an unchanged tail of the content.
  const fields = content.slice(0, content.length - text.length);
  const lines = [title, ...text.split('\n')];
  const words = firstLine(title || (lines.map(timelinePreviewText).find(Boolean) ?? ''));
  // Blank lines and repeats of the words are skipped: title "Shop" with content "Shop\n\nmilk"
  // gives rest 3 and the description "milk". A first line too long for the words differs from
  // them, so it stays whole in the description.
  const rest = lines.findIndex((line) => !['', words].includes(withoutEscapes(line).trim()));
  return { content: words, description: (fields + (rest < 0 ? '' : lines.slice(rest).join('\n'))).trimEnd() };
}
