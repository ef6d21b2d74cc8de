import { imageMarkdown } from '../../markdown/paste/imageMarkdown';
import { typedToMarkdown } from '../../markdown/text/typedText';
import type { PendingAttachment } from './storeFile';

/** The note of what was typed into a plain field, with the files beside it below. */
export function toNoteContent(text: string, files: readonly PendingAttachment[]): string {
  return withFiles(typedToMarkdown(text), files);
}

export function withFiles(markdown: string, files: readonly PendingAttachment[]): string {
  const embeds = files.map(({ name, path }) => imageMarkdown(name, path)).join('\n');
  return [markdown.trim(), embeds].filter(Boolean).join('\n\n');
}
