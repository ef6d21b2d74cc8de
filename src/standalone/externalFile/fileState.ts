import type { ExternalFile } from '../../../common/types/files/externalFile';

export type FileMode = 'preview' | 'edit';

/** What the window of a file shows. */
export interface FileState {
  /** With a restored draft of a whiteboard, its scene is the draft's. */
  readonly file: ExternalFile | null;
  readonly isLoading: boolean;
  readonly loadError: string;
  readonly mode: FileMode;
  readonly editorText: string;
  /** As it was last read or written. */
  readonly savedText: string;
  readonly previewText: string;
  readonly isWhiteboardDirty: boolean;
  readonly isSaving: boolean;
  readonly isImporting: boolean;
  /** Another program has changed the file, and the user is asked what shall happen. */
  readonly hasConflict: boolean;
  readonly isClosePromptOpen: boolean;
}

export function startingState(mode: FileMode): FileState {
  return {
    file: null,
    isLoading: true,
    loadError: '',
    mode,
    editorText: '',
    savedText: '',
    previewText: '',
    isWhiteboardDirty: false,
    isSaving: false,
    isImporting: false,
    hasConflict: false,
    isClosePromptOpen: false,
  };
}

export function isDirty({ file, isWhiteboardDirty, editorText, savedText }: FileState): boolean {
  return file?.format === 'whiteboard' ? isWhiteboardDirty : editorText !== savedText;
}

/** Whether its draft holds anything for a file. A draft with the file's own text was saved just before a crash. */
export function hasEditsToRestore(file: ExternalFile): boolean {
  const { draft } = file;
  if (draft?.format !== file.format) return false;
  return file.format === 'whiteboard' || ('text' in draft && draft.text !== file.raw);
}

/** A file that was just read, with the edits of its draft on top. */
export function loadedState(file: ExternalFile, mode: FileMode): Partial<FileState> {
  const draft = hasEditsToRestore(file) ? file.draft : null;
  const wantedMode = draft ? 'edit' : mode;
  const shared = { mode: file.writable ? wantedMode : 'preview' } as const;
  if (file.format === 'whiteboard') {
    const whiteboard = draft?.format === 'whiteboard' ? draft.scene : file.whiteboard;
    return { ...shared, file: { ...file, whiteboard }, isWhiteboardDirty: draft !== null };
  }
  const editorText = draft && 'text' in draft ? draft.text : file.raw;
  return { ...shared, file, editorText, savedText: file.raw, previewText: file.content };
}
