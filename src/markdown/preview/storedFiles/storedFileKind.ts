import { mediaKind } from '../../../../common/markdown/storedFiles';

type StoredFileKind = 'attachment' | 'audio' | 'image';

/** How something is shown that a text embeds as an image. Nothing for images that the browser loads by itself. */
export function storedFileKind(address: string): StoredFileKind | undefined {
  if (/^(?:data|file):/i.test(address)) return undefined;
  const kind = mediaKind(address);
  if (kind !== 'audio' && /^https?:\/\//i.test(address)) return undefined;
  return kind ?? (isAttachment(address) ? 'attachment' : 'image');
}

export function isAttachment(address: string): boolean {
  return /^(?:app:\/\/)?attachments\//i.test(address);
}
