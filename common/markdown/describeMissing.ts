import type { MarkdownImport } from '../types/files/externalFile';

/** Tells which pictures of a Markdown file stay links, or nothing. */
export function describeMissing({ missingImages: names }: Pick<MarkdownImport, 'missingImages'>): string {
  return names.length > 0 ? `${names.length} 张图片未找到（${names.join('、')}）` : '';
}
