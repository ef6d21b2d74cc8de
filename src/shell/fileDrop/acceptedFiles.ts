import { findBridge } from '../../api/bridge';

/** The page reads these itself; everything else is converted by the core. */
export const NOTE_TEXT_EXTENSIONS: readonly string[] = [
  'md',
  'markdown',
  'mdown',
  'mkd',
  'txt',
  'text',
  'log',
  'excalidraw',
];

/** Accepted until the core has told what the user chose. */
export const NOTE_FILE_DEFAULT_EXTENSIONS = NOTE_TEXT_EXTENSIONS;

let enabledNoteFileExtensions = NOTE_FILE_DEFAULT_EXTENSIONS;

/** Answers the extensions that are accepted from now on, without dots. A failure keeps those that were. */
export async function refreshNoteFileExtensions(): Promise<readonly string[]> {
  try {
    const answer = await findBridge()?.externalFiles?.getFileTypes();
    if (answer?.success && answer.data) {
      const { types, enabled } = answer.data;
      enabledNoteFileExtensions = types.flatMap(({ id, extensions }) =>
        enabled.includes(id) ? extensions : [],
      );
    }
  } catch (error) {
    console.warn('读取可打开的文件类型失败:', error);
  }
  return enabledNoteFileExtensions;
}

/** In lower case; the whole name when it has no dot. */
export function fileNameExtension(name: string): string {
  return name.slice(name.lastIndexOf('.') + 1).toLowerCase();
}

export function isNoteFileAccepted(file: Pick<File, 'name'>): boolean {
  return enabledNoteFileExtensions.includes(fileNameExtension(file.name));
}
