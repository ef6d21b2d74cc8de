import type { MarkdownImport } from '../../../../common/types/files/externalFile';
import { requireBridge } from '../../../api/bridge';
import { requireData } from '../../../api/requireData';

/** The text of a Markdown file as a note, with the pictures stored that lie beside it or stand in it. */
export async function importMarkdown(text: string, path: string): Promise<MarkdownImport> {
  return requireData(await requireBridge().externalFiles.importMarkdown(text, path), '无法解析这个文件');
}
