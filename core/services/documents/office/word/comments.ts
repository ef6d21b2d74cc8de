import { attr, descendants } from '../../../../utils/xml';
import type { ZipView } from '../../containers/zip';
import { xmlEntry } from '../archiveEntries';

export const TEXT_PARTS = /\/(?:document|footnotes|endnotes)\d*\.xml$/;
const MARK = /<w:commentReference\s[^>]*?w:id="([^"]*)"[^>]*>/g;
const DELETED = /<w:(del|moveFrom)(?:\s[^>]*)?(?<!\/)>.*?<\/w:\1>/gs;
/** Begins a paragraph with marks that nobody should see. No text may contain it, says Unicode. */
const HIDDEN = '\ufdd4';
const HIDDEN_PARAGRAPH = new RegExp(`<p>${HIDDEN}.*?</p>`);

export interface Comments {
  readonly ids: ReadonlySet<string>;
  /** Their text may have been deleted, or their writer knows no marks. */
  readonly withoutMark: readonly string[];
}

export async function findComments(zip: ZipView): Promise<Comments> {
  const comments = descendants(await xmlEntry(zip, 'word/comments.xml'), 'comment');
  const ids = new Set(comments.map((comment) => attr(comment, 'id') ?? ''));
  const withoutMark = new Set(ids);
  const parts = ids.size > 0 ? Array.from(zip.sizes.keys()).filter((name) => TEXT_PARTS.test(name)) : [];
  for (const name of parts) {
    const text = ((await zip.text(name)) ?? '').replace(DELETED, '');
    for (const [, id = ''] of text.matchAll(MARK)) withoutMark.delete(id);
  }
  return { ids, withoutMark: Array.from(withoutMark).filter((id) => /^\d+$/.test(id)) };
}

/** The library reads those comments alone that have a mark, and fails at the mark of one that isn't there. */
export function completeMarks(part: string, { ids, withoutMark }: Comments): string {
  const marks = withoutMark.map((id) => `<w:r><w:commentReference w:id="${id}"/></w:r>`).join('');
  const paragraph = marks && `<w:p><w:r><w:t>${HIDDEN}</w:t></w:r>${marks}</w:p>`;
  return part
    .replace(MARK, (mark, id: string) => (ids.has(id) ? mark : ''))
    .replace('</w:body>', `${paragraph}</w:body>`);
}

export function hideMarks(html: string): string {
  return html.replace(HIDDEN_PARAGRAPH, '');
}
