import { stripMarkdownToPreviewText } from '../../utils/previews/previewText';
import { parseBlocks } from '../parseBlocks';

/**
 * The part of a note that `[[note#name]]` means: from the first heading that contains the name to the next one of its
 * rank. Nothing when there is no such heading.
 */
export function findSection(markdown: string, name: string): string | undefined {
  const headings = parseBlocks(markdown).flatMap(({ type, level, tag, map }, index, tokens) =>
    type === 'heading_open' && level === 0 && map
      ? [{ line: map[0], rank: tag, text: toPlainText(readHeading(tokens[index + 1]?.content)) }]
      : [],
  );
  const start = headings.findIndex(({ text }) => text.includes(toPlainText(name)));
  const heading = headings[start];
  if (!heading) return undefined;
  const next = headings.slice(start + 1).find(({ rank }) => rank <= heading.rank);
  return markdown.split('\n').slice(heading.line, next?.line).join('\n');
}

/** Behind the mark of a heading, a number that begins the text is none of a list. */
function readHeading(source = ''): string {
  return stripMarkdownToPreviewText(`# ${source}`);
}

export function toPlainText(heading: string): string {
  return heading
    .replace(/[*_~`=+]/g, '')
    .replace(/\s+/g, ' ')
    .trim()
    .toLowerCase();
}
