import { escapeInline } from '../../../common/markdown/plainText';

/** How a note shows a picture, and every other file that is stored for it. Brackets would end the name. */
export function imageMarkdown(name: string, path: string): string {
  const label = escapeInline(name.replace(/[[\]]/g, '').replace(/\s+/g, ' '));
  return `![${label}](${path})`;
}

/** Offices number their letters in brackets of either kind. */
export function fileLabel(name: string): string {
  return name.replaceAll('[', '(').replaceAll(']', ')');
}
