import { format } from 'date-fns';
import { cutText } from '../../../../common/cutText';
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

export function mergeSectionsMarkdown(
  entries: readonly { readonly time: number; readonly content: string }[],
): string {
  return entries.map(({ time, content }) => `### ${format(time, 'HH:mm')}\n\n${content.trim()}`).join('\n\n');
}

export function joinTextAndMedia(text: string, mediaLines: readonly string[]): string {
  return [text.trim(), mediaLines.join('\n')].filter(Boolean).join('\n\n');
}
