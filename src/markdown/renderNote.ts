import { withoutFrontMatter } from '../../common/markdown/withoutFrontMatter';
import type { createMarkdownRenderer } from './createMarkdownRenderer';
import { prepareMarkdownForEditor } from './normalise/prepareMarkdownForEditor';
import { sanitizeHtml } from './sanitizeHtml';

/** The text of a note as HTML that is safe to insert. Its fields are for programs. */
export function renderNote(renderer: ReturnType<typeof createMarkdownRenderer>, markdown: string): string {
  return sanitizeHtml(renderer.render(prepareMarkdownForEditor(withoutFrontMatter(markdown))));
}
