/*
 * Makes the plain text of a note's card: up to two lines of title, an empty line, and up to five
 * lines of content without its Markdown.
 */
import type { PageNote } from '../../../common/types/notes/note';
import { stripMarkdownToPreviewText } from '../../utils/previews/previewText';

/** A Latin letter is one unit wide, a Chinese character two. */
const LINE_UNITS = 30;

type CardNote = Partial<Pick<PageNote, 'title' | 'content' | 'is_deleted' | 'deleted_at'>>;

/** What the card of a note says. */
export function noteReferenceText(note: CardNote | undefined): string {
  if (!note || note.is_deleted || note.deleted_at) return '原笔记已删除或尚未同步';
  const text = stripMarkdownToPreviewText(note.content);
  return `${wrap(note.title || '未命名笔记', 2)}\n\n${wrap(text, 5)}`;
}

function wrap(text: string, maxLines: number): string {
  const lines: string[] = [];
  let line = '';
  let units = 0;
  // Goes by code points, so an emoji isn't cut in half.
  for (const character of text.replace(/\s+/g, ' ')) {
    const weight = character.charCodeAt(0) > 255 ? 2 : 1;
    if (units + weight > LINE_UNITS) {
      lines.push(line);
      // Reached only with a character left over, so a text that just fills its last line gets no
      // ellipsis.
      if (lines.length >= maxLines) return `${lines.join('\n')}…`;
      line = '';
      units = 0;
    }
    line += character;
    units += weight;
  }
  return (line === '' ? lines : [...lines, line]).join('\n');
}
