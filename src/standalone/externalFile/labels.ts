/*
 * Derives the short texts about a file that its window shows, and tells by the ending of a path
 * whether reading may take long. Nothing here keeps state or changes the file.
 */
import { MB } from '../../../common/byteSizes';
import type { ExternalFile } from '../../../common/types/files/externalFile';
import type { FileMode } from './fileState';

const FORMAT_LABELS = { markdown: 'Markdown', text: '纯文本', whiteboard: 'Excalidraw 白板' } as const;
/**
 * Only the last ending counts, in any case: "a.DOCX" and "b.odt" match, "a.docx.md" does not.
 */
const SLOW_TO_READ = /\.(docx?|wps|wpt|xlsx?|et|pptx?|dps|pdf|epub|od[tps]|rtf|mht|mhtml)$/i;
const KB = 1024;

export function displayName(path: string, file: ExternalFile | null): string {
  // Both kinds of slash separate, so "C:\x/a.md" gives "a.md" until the file is read.
  return file?.name ?? path.split(/[/\\]/).at(-1) ?? path;
}

export function isSlowToRead(path: string): boolean {
  return SLOW_TO_READ.test(path);
}

/** The right half of the status bar. */
export function describeFile(file: ExternalFile, text: string, mode: FileMode): string {
  const isDocument = file.format === 'document';
  const missingImages = file.format === 'markdown' && mode === 'preview' ? file.missingImages : 0;
  // A part that doesn't apply is false and gets filtered out before joining, so no stray separator
  // is left.
  return [
    isDocument ? file.sourceLabel : FORMAT_LABELS[file.format],
    file.format !== 'whiteboard' && `${countCharacters(text).toLocaleString()} 字`,
    sizeLabel(file.size),
    !isDocument && !file.encoding.startsWith('UTF-8') && file.encoding,
    missingImages > 0 && `${missingImages} 张图片未找到`,
    isDocument && file.skippedImages > 0 && `${file.skippedImages} 张图片未显示`,
  ]
    .filter(Boolean)
    .join(' · ');
}

/** Why a file can't be edited; empty when it can. */
export function explainReadOnly(file: ExternalFile | null): string {
  if (!file || file.writable) return '';
  return file.format === 'document'
    ? `${file.sourceLabel}只能预览，导入为笔记后可以编辑`
    : '文件是只读的，无法编辑';
}

/**
 * Embedded data addresses and white space don't count: "a b" gives 2. An emoji outside the basic
 * plane counts as two or more.
 */
function countCharacters(text: string): number {
  return text.replace(/\(data:[^)]*\)/g, '').replace(/\s+/g, '').length;
}

function sizeLabel(bytes: number): string {
  if (bytes < KB) return `${bytes} B`;
  return bytes < MB ? `${(bytes / KB).toFixed(1)} KB` : `${(bytes / MB).toFixed(1)} MB`;
}
