import { findFrontMatter } from '../../../common/markdown/withoutFrontMatter';
import { stripMarkdownToPreviewText } from '../../utils/previews/previewText';

export interface OutlineEntry {
  readonly level: number;
  /** As the note shows it. */
  readonly text: string;
  /** Counted from 0. */
  readonly lineIndex: number;
}

/** Also as the first thing in a list item. Backticks that come again in the line are inline code. */
const FENCE_OPENING = /^\s*(?:(?:[-*+]|\d+[.)])\s+)?(`{3,}(?=[^`]*$)|~{3,})/;
const FENCE_CLOSING = /^\s*(`{3,}|~{3,})\s*$/;
const HEADING = /^(#{1,6})(\s.*)/;

/** The headings of a note that stand outside code. Among its fields, a hash begins a comment. */
export function extractHeadings(markdown: unknown): OutlineEntry[] {
  if (typeof markdown !== 'string') return [];
  const entries: OutlineEntry[] = [];
  let fence: string | undefined;
  const lastField = findFrontMatter(markdown).split('\n').length - 1;
  for (const [lineIndex, line] of markdown.split('\n').entries()) {
    if (lineIndex < lastField) continue;
    if (fence) {
      if (FENCE_CLOSING.exec(line)?.[1]?.startsWith(fence)) fence = undefined;
      continue;
    }
    fence = FENCE_OPENING.exec(line)?.[1];
    const [, hashes = '', rest = ''] = HEADING.exec(line) ?? [];
    // Closing hashes have a blank before them: "C#" keeps its own.
    const text = rest.trimEnd().replace(/\s#+$/, '').trim();
    // With its mark, or the number of "1. Plan" would be one of a list.
    if (text)
      entries.push({
        level: hashes.length,
        text: stripMarkdownToPreviewText(`# ${text}`) || text,
        lineIndex,
      });
  }
  return entries;
}
