import { mediaKind } from '../../../common/markdown/storedFiles';
import { requireBridge } from '../../api/bridge';
import { CutThings } from '../../store/CutThings';

/** Those that were cut, and new ones that have no place yet. */
export const cutFiles = new CutThings('zezar-cut-files');

const STORED = /\battachments\/[\da-f]{40}(?:\.[^\s%#()<>"'?]+)?/g;

/** The attached documents in a Markdown text. */
export function listFiles(markdown: string): readonly string[] {
  return (markdown.match(STORED) ?? []).filter(isDocument);
}

/** Something that the user opens to write in it. Nobody writes in a picture or a recording. */
export function isDocument(file: string): boolean {
  return file.startsWith('attachments/') && mediaKind(file) === undefined;
}

/** What comes from the clipboard without having been cut also stands elsewhere. */
export const isCopiedFile = (file: string): boolean => !cutFiles.isOnItsWay(file);

/** Gives the copy of a text its own documents: who writes in them doesn't mean those of the other text. */
export async function withOwnFiles(markdown: string, isCopy = (_file: string) => true): Promise<string> {
  let text = markdown;
  for (const file of new Set(listFiles(markdown).filter(isCopy))) {
    text = text.replaceAll(file, await copyFile(file));
  }
  return text;
}

/** One that is missing, or for which the disk has no room, stays the same. */
export async function copyFile(file: string): Promise<string> {
  const answer = await requireBridge().attachments.copy(file);
  if (answer.success && answer.data) return answer.data;
  console.warn('附件没有复制:', file, answer.success ? '' : answer.error);
  return file;
}
