import { isRecord } from '../../../../common/isRecord';
import { decodePercent } from '../../../../common/markdown/decodePercent';
import type {
  WhiteboardElement,
  WhiteboardFileMap,
  WhiteboardFileRef,
  WhiteboardImages,
} from '../../../../common/types/notes/whiteboard';

const FOLDER = 'app://images/whiteboard/';

/** Of all boards that were opened in this window, by the id of the picture, which is the same on each board. */
const known = new Map<string, WhiteboardFileMap[string]>();

/** Whether an entry names a file in the folder. Scenes and what is pasted may come from anybody. */
export function isStored(entry: unknown): entry is WhiteboardFileRef {
  return isRecord(entry) && typeof entry.fileName === 'string' && /^[^\\/\p{Cs}]+$/u.test(entry.fileName);
}

export function toStoredAddress(fileName: string): string {
  return FOLDER + encodeURIComponent(fileName);
}

export function rememberStored(pictures: WhiteboardFileMap): void {
  for (const [id, entry] of Object.entries(pictures)) known.set(id, entry);
}

/** The pictures of these shapes that have not been read yet. */
export function findUnread(
  elements: readonly WhiteboardElement[],
  files: WhiteboardImages,
): WhiteboardFileMap {
  const unread = elements.flatMap(({ fileId }) => {
    const stored = typeof fileId === 'string' && !files[fileId] ? known.get(fileId) : undefined;
    return stored ? [[fileId, stored] as const] : [];
  });
  return Object.fromEntries(unread);
}

/** For the way to another board: their addresses stand for what is in them. */
export function toAddresses(pictures: WhiteboardFileMap): WhiteboardImages {
  const named = Object.entries(pictures).map(([id, entry]) => {
    if (!isStored(entry)) return [id, entry] as const;
    const { fileName, mimeType, created } = entry;
    return [id, { id, mimeType, created, dataURL: toStoredAddress(fileName) }] as const;
  });
  return Object.fromEntries(named);
}

/** The way back. Leaves out those that came whole. */
export function fromAddresses(files: WhiteboardImages): WhiteboardFileMap {
  const stored = Object.entries(files).flatMap(([id, file]) => {
    if (typeof file?.dataURL !== 'string' || !file.dataURL.startsWith(FOLDER)) return [];
    const { dataURL, mimeType, created } = file;
    const entry = { fileName: decodePercent(dataURL.slice(FOLDER.length)), mimeType, created };
    return isStored(entry) ? [[id, entry] as const] : [];
  });
  return Object.fromEntries(stored);
}
