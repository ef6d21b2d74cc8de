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
let knownExtensions = NOTE_FILE_DEFAULT_EXTENSIONS;

/** Answers the extensions that are accepted from now on, without dots. A failure keeps those that were. */
export async function refreshNoteFileExtensions(): Promise<readonly string[]> {
  try {
    const answer = await findBridge()?.externalFiles?.getFileTypes();
    if (answer?.success && answer.data) {
      const { types, enabled } = answer.data;
      knownExtensions = types.flatMap(({ extensions }) => extensions);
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

/** Why a file can't become a note, and what the user can do. */
export function explainRefusal(file: Pick<File, 'name'>): string {
  return knownExtensions.includes(fileNameExtension(file.name))
    ? '这种文件没有在「设置 → 笔记与文件」里开启'
    : '它不能单独成为笔记，可以拖进一篇笔记的正文';
}
