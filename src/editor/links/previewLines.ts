import { withoutFrontMatter } from '../../../common/markdown/withoutFrontMatter';
import { stripMarkdownToPreviewText } from '../../utils/previews/previewText';

const EXCERPT_LENGTH = 1200;
const HEADING = /^(#{1,6})\s+(.*)/;

/** A line of Markdown without its markup; as it is, when that would leave nothing. */
export function toPlainLine(line: string): string {
  return stripMarkdownToPreviewText(line.trim()) || line.trim();
}

export function readHeading(line: string): { readonly level: number; readonly text: string } | undefined {
  const [, marks, text = ''] = HEADING.exec(line) ?? [];
  return marks ? { level: marks.length, text: text.trim() } : undefined;
}

/** The beginning of a note, or of one of its sections. */
export function notePreviewExcerpt(content: string, section = ''): string {
  return withoutFrontMatter(extractSection(content, section)).slice(0, EXCERPT_LENGTH);
}

/** From the heading with just this text to the next one of its rank. Empty when there is no such heading. */
export function extractSection(markdown: string, heading: string): string {
  if (!markdown || !heading) return markdown ?? '';
  const lines = markdown.split('\n');
  const headings = lines.map(readHeading);
  const wanted = heading.trim().toLowerCase();
  const start = headings.findIndex((found) => found?.text.toLowerCase() === wanted);
  const level = headings[start]?.level;
  if (level === undefined) return '';
  const end = headings.findIndex((found, index) => index > start && found && found.level <= level);
  return lines.slice(start, end < 0 ? undefined : end).join('\n');
}
