import type { MarkdownImport } from '../types/files/externalFile';

/** Tells which pictures and other files of a Markdown file stay links, or nothing. */
export function describeMissing({
  missingImages: images,
  otherFiles: others,
}: Pick<MarkdownImport, 'missingImages' | 'otherFiles'>): string {
  return [
    images.length > 0 ? `${images.length} 张图片未找到（${images.join('、')}）` : [],
    others.length > 0 ? `${others.length} 个附件没有一起导入（${others.join('、')}）` : [],
  ]
    .flat()
    .join('，');
}
