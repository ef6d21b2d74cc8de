import { cutText } from '../../../../common/cutText';
import type { NoteRecord } from '../../../../common/types/notes/note';
import { CURRENT_NOTE_MAX_CHARS } from '../constants';

const WHOLE_NOTE_CHARS = 8000;
const MAX_IMAGES = 12;
const HEADING_CHARS = 80;
/** Its lengths are bounded: a clipped page full of "![" would be searched to its end from each of them. */
const LOCAL_IMAGE =
  /!\[[^\]]{0,500}\]\((?:app:\/\/)?((?:images|attachments)\/[^)\s]{1,500}\.(?:png|jpe?g|gif|webp|bmp))\)/gi;
const READ_ON =
  '内容较长，使用 read_current_note(start_line, line_count) 按区间读取，或 search_in_current_note(query) 搜索关键词。';

export const NO_CURRENT_NOTE = '当前没有打开的笔记';

type SummarisedNote = Pick<NoteRecord, 'id'> &
  Partial<Pick<NoteRecord, 'title' | 'note_type' | 'tags' | 'category' | 'content'>>;

interface PreviewOptions {
  readonly headLines?: number;
  readonly tailLines?: number;
  readonly maxOutline?: number;
}

interface OutlineEntry {
  /** From 1. */
  readonly line: number;
  readonly level: number;
  readonly text: string;
}

/** What the model is told of the open note: a short one whole, a long one by its two ends and its headings. */
export function buildCurrentNoteSummary(note: SummarisedNote, options?: PreviewOptions) {
  const { id, tags, category } = note;
  const base = { id, title: note.title || '未命名', note_type: note.note_type || 'markdown', tags, category };
  const content = note.content ?? '';
  if (note.note_type === 'whiteboard') return { ...base, content: cutText(content, CURRENT_NOTE_MAX_CHARS) };

  const images = listImages(content);
  if (content.length > WHOLE_NOTE_CHARS)
    return { ...base, ...previewLongText(content, options), images, hint: READ_ON };
  return { ...base, total_lines: content.split('\n').length, total_chars: content.length, content, images };
}

/** Both ends are limited in length as well as in lines: a single line can be longer than a request may be. */
export function previewLongText(
  text: string,
  { headLines = 60, tailLines = 30, maxOutline = 40 }: PreviewOptions = {},
) {
  const lines = text.split('\n');
  const head = lines.slice(0, headLines);
  const tail = lines.slice(Math.max(headLines, lines.length - tailLines));
  return {
    total_lines: lines.length,
    total_chars: text.length,
    preview_head_lines: head.length,
    preview_tail_lines: tail.length,
    preview_head: cutText(head.join('\n'), CURRENT_NOTE_MAX_CHARS),
    preview_tail: cutText(tail.join('\n'), CURRENT_NOTE_MAX_CHARS),
    outline: listHeadings(lines).slice(0, maxOutline),
  };
}

type CurrentNoteLines =
  | { readonly note: NoteRecord; readonly lines: readonly string[]; readonly total: number }
  /** `error` is the answer of the tool. */
  | { readonly error: { readonly error: string } };

/** `action` names, for the refusal, what can't be done with a whiteboard. */
export async function getCurrentNoteLines(
  getCurrentNote: (() => Promise<NoteRecord | null | undefined>) | undefined,
  action = '读取',
): Promise<CurrentNoteLines> {
  const note = await getCurrentNote?.();
  if (!note) return { error: { error: NO_CURRENT_NOTE } };
  if (note.note_type === 'whiteboard') return { error: { error: `画布笔记不支持${action}` } };
  const lines = (note.content ?? '').split('\n');
  return { note, lines, total: lines.length };
}

/** Why the text may not be written, or null. Text in the place of a scene would destroy the whiteboard. */
export function validateNoteContentUpdate(
  existing: Partial<Pick<NoteRecord, 'note_type'>>,
  nextContent: string | undefined,
): string | null {
  if (nextContent === undefined || existing.note_type !== 'whiteboard') return null;
  return '画布内容不能通过 edit_note 直接修改，请使用画布 AI 生成/插入能力';
}

function listImages(text: string): string[] {
  const paths = [...text.matchAll(LOCAL_IMAGE)].flatMap(([, path]) => path ?? []);
  return [...new Set(paths)].slice(0, MAX_IMAGES);
}

function listHeadings(lines: readonly string[]): OutlineEntry[] {
  return lines.flatMap((line, index) => {
    const [, marks, text] = /^(#{1,6})\s+(.+)/.exec(line.trimEnd()) ?? [];
    return marks && text
      ? [{ line: index + 1, level: marks.length, text: text.slice(0, HEADING_CHARS) }]
      : [];
  });
}
