import { escapeInline } from '../../../common/markdown/plainText';

/** How a note shows a picture, and every other file that is stored for it. Brackets would end the name. */
export function imageMarkdown(name: string, path: string): string {
  const label = escapeInline(name.replace(/[[\]]/g, '').replace(/\s+/g, ' '));
  return `![${label}](${path})`;
}
