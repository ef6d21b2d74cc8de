import { imageMarkdown } from '../../../markdown/paste/imageMarkdown';
import { typedToMarkdown } from '../../../markdown/text/typedText';
import { joinTextAndMedia } from '../model/noteMedia';

/** A file that is stored already and waits for its note. */
export interface PendingAttachment {
  readonly id: string;
  readonly type: 'image' | 'audio' | 'file';
  readonly name: string;
  /** In the user-data folder. */
  readonly path: string;
  readonly previewUrl?: string;
}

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
  const embeds = attachments.map(({ name, path }) => imageMarkdown(name, path));
  const content = joinTextAndMedia(typedToMarkdown(text), embeds);
  return content ? { kind: 'note', content } : null;
}

export function appendTranscript(text: string, transcript: string): string {
  if (!transcript) return text;
  const before = text.trim() ? text.replace(/\n?$/, '\n') : '';
  return before + transcript.trimStart();
}
