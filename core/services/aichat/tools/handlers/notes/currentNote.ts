/*
 * Shows the model the open note as a summary, as a range of lines or as search hits with their
 * surroundings. Line numbers start at 1 throughout. When there are no lines to work on, the error
 * that comes instead of them is returned as it is. Summary and line reading report the note to
 * knownNotes as read, while the search doesn't.
 */
import { seenText } from '../../../../../../common/markdown/acrossMarks';
import { numberOf, textOf, wholeNumber } from '../../../../../utils/givenValues';
import { buildCurrentNoteSummary, getCurrentNoteLines, NO_CURRENT_NOTE } from '../../../prompt/noteSummary';
import type { Tool } from '../../types';

export const getCurrentNote: Tool = async (_args, services) => {
  const note = await services.getCurrentNote?.();
  if (!note) return { error: NO_CURRENT_NOTE };
  services.knownNotes?.read(note);
  return buildCurrentNoteSummary(note);
};

export const readCurrentNote: Tool = async (args, services) => {
  const current = await getCurrentNoteLines(services.getCurrentNote, '按行读取');
  if ('error' in current) return current.error;

  const { lines, total } = current;
  const start = wholeNumber(args.start_line, { fallback: 1 });
  // Comes before the note is marked as read, since the model gets none of its text here.
  if (start > total) return { error: beyondLastLine(start, total), total_lines: total };

  services.knownNotes?.read(current.note);
  // Both ends are included, hence the -1: start 2 with a count of 2 ends at 2 + 2 - 1 = 3.
  const end = Math.min(total, start + wholeNumber(args.line_count, { fallback: 200, max: 1000 }) - 1);
  return {
    start_line: start,
    end_line: end,
    total_lines: total,
    content: joinLines(lines, start, end),
    has_more: end < total,
  };
};

export const searchInCurrentNote: Tool = async (args, services) => {
  const query = textOf(args.query).trim();
  if (query === '') return { error: '搜索关键词不能为空' };
  const current = await getCurrentNoteLines(services.getCurrentNote, '文本搜索');
  if ('error' in current) return current.error;

  const { lines, total } = current;
  // Here 0 is a wish of its own: the matching line alone.
  const around = wholeNumber(numberOf(args.context_lines) ?? 3, { fallback: 0, min: 0, max: 20 });
  const most = wholeNumber(args.max_matches, { fallback: 8, max: 30 });
  const wanted = seenText(query);
  const found = lines.flatMap((text, index) => (wanted.test(text) ? [index + 1] : []));
  const matches = found.slice(0, most).map((line) => {
    const [start, end] = [Math.max(1, line - around), Math.min(total, line + around)];
    return { line, context_start: start, context_end: end, snippet: joinLines(lines, start, end) };
  });
  // total_matches also counts the hits that were cut off.
  return { total_lines: total, total_matches: found.length, matches, truncated: found.length > most };
};

/** Lines count from 1, and `end` is included. */
export function joinLines(lines: readonly string[], start: number, end: number): string {
  return lines.slice(start - 1, end).join('\n');
}

export function beyondLastLine(start: number, total: number): string {
  return `start_line ${start} 超过笔记总行数 ${total}`;
}
