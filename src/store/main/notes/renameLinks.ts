import { escapeRegExp } from '../../../utils/escapeRegExp';
import { blankOutCode } from '../../../utils/links/wikiLinks';

/** Writes a new title into the links of a Markdown text. Answers the very text when no link has the old one. */
export type LinkRenamer = (markdown: string) => string;

/**
 * Links match in any letter case and keep their section and alias; what stands in code is no link. The time is in
 * proportion to the text, whatever is left open in it.
 */
export function createLinkRenamer(oldTitle: string, newTitle: string): LinkRenamer {
  // Takes also what isn't closed: otherwise the search would begin anew inside it, again and again.
  const link = new RegExp(`\\[\\[${escapeRegExp(oldTitle)}(?:[|#][^\\]\\n]*)?(\\]\\])?`, 'gi');
  return (markdown) => {
    if (markdown.search(link) === -1) return markdown;
    const visible = blankOutCode(markdown);
    let renamed = '';
    let end = 0;
    for (const { index, 1: closing } of visible.matchAll(link)) {
      // A text may come by twice, and a link to "C#" still reads as one to "C".
      const isRenamed = newTitle.length > oldTitle.length && markdown.startsWith(`[[${newTitle}`, index);
      if (!closing || isRenamed) continue;
      renamed += `${markdown.slice(end, index)}[[${newTitle}`;
      end = index + '[['.length + oldTitle.length;
    }
    return renamed + markdown.slice(end);
  };
}
