/*
 * Has the model summarize a range of lines of the open note in a separate chat request. The range
 * is fitted to the note, joined and cut to a maximum length before it is sent. Once the range is
 * known, each answer carries it, so that the model sees which lines were really meant.
 */
import { errorMessage } from '../../../../../../common/errorMessage';
import { textOf, wholeNumber } from '../../../../../utils/givenValues';
import { getCurrentNoteLines } from '../../../prompt/noteSummary';
import type { Tool } from '../../types';
import { beyondLastLine, joinLines } from './currentNote';

const MAX_SEGMENT_CHARS = 30_000;

/** Costs a request of its own, but only the summary then takes room in the conversation. */
export const summarizeSection: Tool = async (args, { getCurrentNote, aiService }, { abortSignal }) => {
  const current = await getCurrentNoteLines(getCurrentNote, '区间摘要');
  if ('error' in current) return current.error;

  const { lines, total } = current;
  const start = wholeNumber(args.start_line, { fallback: 1 });
  if (start > total) return { error: beyondLastLine(start, total) };
  // Without end_line only the start line is summarized. An end before the start is raised to it,
  // and one past the note is lowered to the last line.
  const end = wholeNumber(args.end_line, { fallback: start, min: start, max: total });
  const range = { start_line: start, end_line: end };

  const segment = limitSegment(joinLines(lines, start, end));
  try {
    const answer = await aiService.chat(
      [
        { role: 'system', content: instruction(textOf(args.focus).trim()) },
        { role: 'user', content: `笔记片段（第 ${start}-${end} 行，共 ${total} 行）：\n\n${segment}` },
      ],
      { temperature: 0.3, bypassTokenLimit: true, signal: abortSignal },
    );
    if (!answer.success) return { error: answer.error || '摘要失败', ...range };
    return { ...range, total_lines: total, summary: answer.data?.content ?? '' };
  } catch (error) {
    return { error: `摘要失败: ${errorMessage(error)}`, ...range };
  }
};

function limitSegment(segment: string): string {
  // The cut is stated in the text itself: 30,005 characters become 30,000 and a remark that 5 are
  // missing.
  const excess = segment.length - MAX_SEGMENT_CHARS;
  return excess > 0 ? `${segment.slice(0, MAX_SEGMENT_CHARS)}\n…(已截断 ${excess} 字符)` : segment;
}

function instruction(focus: string): string {
  return [
    '你是笔记摘要助手。请把给出的笔记片段压缩成摘要，覆盖主要论点、关键数据、结论和行动项。',
    ...(focus ? [`关注重点：${focus}`] : []),
    '用简洁的中文分点作答，不要复述原文。',
  ].join('\n');
}
