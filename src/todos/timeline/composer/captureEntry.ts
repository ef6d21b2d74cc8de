import type { PendingAttachment } from '../../../ui/attachments/storeFile';
import { toNoteContent } from '../../../ui/attachments/toNoteContent';

export interface CaptureEntry {
  readonly kind: 'todo' | 'note';
  readonly content: string;
}

const TODO_MARK = /^(?:(?:todo|待办|事项)\s*[:：]|-\s*\[\s*\]\s)/i;
const TODO_LINE = /^\s*(?:(?:todo|待办|事项)\s*[:：]|(?:[-*+]|\d+[.)])\s*\[[\sx]*\]\s)/i;

/** The todo in "待办：买菜" or "- [ ] 买菜". Null for any other text, and for several todos. */
export function parseTodoShorthand(text: string): string | null {
  const trimmed = text.trim();
  const isOne =
    TODO_MARK.test(trimmed) &&
    !trimmed
      .split('\n')
      .slice(1)
      .some((line) => TODO_LINE.test(line));
  return (isOne && trimmed.replace(TODO_MARK, '').trim()) || null;
}

/** What sending would store. A todo can't hold files, so with them every text is a note. */
export function toCaptureEntry(text: string, attachments: readonly PendingAttachment[]): CaptureEntry | null {
  const todo = attachments.length === 0 && parseTodoShorthand(text);
  if (todo) return { kind: 'todo', content: todo };
  const content = toNoteContent(text, attachments);
  return content ? { kind: 'note', content } : null;
}

export function appendTranscript(text: string, transcript: string): string {
  if (!transcript) return text;
  const before = text.trim() ? text.replace(/\n?$/, '\n') : '';
  return before + transcript.trimStart();
}
