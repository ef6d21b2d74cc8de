/*
 * Finds notes by text and reads one of them piece by piece. A search returns one page of short
 * excerpts, whose ids the model can pass on to the reading tool. That tool returns next_offset,
 * which the model sends back as offset until it is null.
 */
import { findByGivenId, textOf, wholeNumber } from '../../../../../utils/givenValues';
import { changeOnUsersClock } from '../../../utils/onUsersClock';
import type { Tool } from '../../types';

const EXCERPT_CHARS = 500;

export const searchNotes: Tool = (args, { noteDAO }) => {
  const { notes, pagination } = noteDAO.findAll({
    search: textOf(args.query),
    limit: wholeNumber(args.limit, { fallback: 5, max: 20 }),
    page: wholeNumber(args.page, { fallback: 1 }),
  });
  const found = notes.map(({ id, title, content, note_type, tags, category, updated_at }) => ({
    id,
    title,
    content: content.slice(0, EXCERPT_CHARS),
    total_chars: content.length,
    has_more: content.length > EXCERPT_CHARS,
    note_type: note_type || 'markdown',
    tags,
    category,
    updated_at: changeOnUsersClock(updated_at),
  }));
  // The total counts the hits on all pages, not just those returned.
  return { total: pagination.total, notes: found };
};

/** Goes by characters, so that a note of one endless line can be read too. */
export const readNote: Tool = (args, { noteDAO, knownNotes }) => {
  const note = findByGivenId(noteDAO, args.id);
  if (!note) return { success: false, error: '笔记不存在或已删除' };

  const { content } = note;
  const offset = wholeNumber(args.offset, { fallback: 0, min: 0 });
  // An offset equal to the length passes, or else an empty note couldn't be read from 0.
  if (offset > content.length)
    return { success: false, error: '读取位置超出正文长度', total_chars: content.length };

  knownNotes?.read(note);
  const end = endOfSlice(content, offset + wholeNumber(args.limit, { fallback: 12_000, max: 24_000 }));
  const hasMore = end < content.length;
  return {
    id: note.id,
    title: note.title,
    note_type: note.note_type || 'markdown',
    content: content.slice(offset, end),
    offset,
    next_offset: hasMore ? end : null,
    total_chars: content.length,
    has_more: hasMore,
  };
};

/** Never between the two halves of an emoji. */
function endOfSlice(text: string, wanted: number): number {
  // For 'a😀' and further text, a wanted end of 2 falls after the first half of the emoji, so 3 is
  // returned. A slice can thus be one longer than its limit.
  if (wanted >= text.length) return text.length;
  return /[\uD800-\uDBFF]/.test(text.charAt(wanted - 1)) ? wanted + 1 : wanted;
}
