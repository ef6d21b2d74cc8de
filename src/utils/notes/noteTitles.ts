import { startOfText } from '../../../common/cutText';
import { cachedNotePreview, type ListedNote } from '../previews/cachedNotePreview';

const MAX_LINE = 100;
const MAX_MADE_TITLE = 9;
/** A word that a made title goes on with instead of breaking it. Ideographs are words of their own. */
const LONGEST_WORD = 24;
const LETTER = '(?![\\p{Script=Han}\\p{Script=Hiragana}\\p{Script=Katakana}])[\\p{L}\\p{M}\\p{N}]';
const BROKEN_WORD = new RegExp(`(?<=${LETTER})(?:${LETTER}){1,${LONGEST_WORD}}`, 'uy');

/** Titles that lists take for none. */
const UNSET_TITLES: readonly string[] = ['', '无标题', 'Untitled'];
/** Titles in whose place the assistant may suggest one. */
const PLACEHOLDER_TITLES: readonly string[] = ['', '未命名', '无标题', '新建笔记', 'Untitled', 'New Note'];

export function hasMeaningfulTitle(note: Pick<ListedNote, 'title'>): boolean {
  return !UNSET_TITLES.includes(note.title ?? '');
}

export function isPlaceholderTitle(title: string | null | undefined): boolean {
  return PLACEHOLDER_TITLES.includes((title ?? '').trim());
}

/** The title that lists show: the note's own, or the beginning of its text. */
export function noteDisplayTitle(note: ListedNote, fallback = '未命名笔记'): string {
  if (note.title && hasMeaningfulTitle(note)) return note.title;
  if (!note.content) return fallback;
  if (note.note_type === 'whiteboard') return '画布笔记';
  const line = notePreviewLine(note);
  if (line === null) return fallback;
  const title = madeTitle(line);
  return title.length < line.length ? `${title}...` : line;
}

function madeTitle(text: string): string {
  const start = startOfText(text, MAX_MADE_TITLE);
  BROKEN_WORD.lastIndex = start.length;
  return start + (BROKEN_WORD.exec(text)?.[0] ?? '');
}

/** The line below the title, without what a made title shows already. */
export function notePreviewSnippet(note: ListedNote, emptyText?: string): string | null {
  const shown = hasMeaningfulTitle(note) ? '' : madeTitle(notePreviewLine(note) ?? '');
  return notePreviewLine(note, shown.length, emptyText);
}

/** The beginning of a note's text, after so many characters. Null when no text is left. */
export function notePreviewLine(note: ListedNote, skip = 0, emptyText = '空笔记'): string | null {
  if (!note.content) return emptyText;
  const preview = cachedNotePreview(note);
  if ('whiteboard' in preview) return preview.whiteboard;
  const text = skip > 0 ? preview.text.slice(startOfText(preview.text, skip).length).trim() : preview.text;
  return startOfText(text, MAX_LINE) || null;
}
