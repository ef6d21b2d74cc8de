import { cutText } from '../cutText';
import type { ToolArguments } from '../types/ai/conversation';

/** Of a record that is only named. */
const NAME_CHARS = 40;

/** A record by its name, or by its number when it has gone. */
export function quoteRecord(name: unknown, id: unknown, following = ''): string {
  if (name) return `「${cutText(String(name), NAME_CHARS)}」${following}`;
  return ` #${id}${following && ` ${following}`}`;
}

/** Of todos that come from a note, and may change it. Empty for others. */
export function describeSourceNote(args: ToolArguments, separator = ''): string {
  const { source_note_id, source_note_title, embed_in_note } = args;
  if (!source_note_id) return '';
  return `${separator}关联笔记${quoteRecord(source_note_title, source_note_id)}${embed_in_note ? '并插入待办清单' : ''}`;
}
