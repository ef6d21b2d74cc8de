import { ask, request } from '../bridgeMembers';
import type {
  ConvertedDocument,
  ExternalConflict,
  ExternalDraft,
  ExternalFile,
  ExternalFileTypes,
  ExternalFileWritten,
  ExternalPreview,
  ExternalScene,
  ExternalTextWritten,
  ExternalWriteOptions,
  MarkdownImport,
} from '../types/files/externalFile';
import type { ResultEnvelope } from '../types/result';

/** Files from outside. Paths work only after the system or the open dialog has handed them to the program. */
export const externalFilesMembers = {
  stageDraft:
    ask('external-file:stage-draft')<
      (filePath: string, draft: ExternalDraft) => ResultEnvelope<{ readonly token: string }>
    >(),
  /** Leaves a draft with another token. */
  clearDraft: ask('external-file:clear-draft')<(filePath: string, token: string) => ResultEnvelope>(),
  read: ask('external-file:read')<(filePath: string) => ResultEnvelope<ExternalFile>>(),
  /** When it was last written, in milliseconds since the epoch. */
  getModifiedAt: ask('external-file:get-modified-at')<(filePath: string) => ResultEnvelope<number>>(),
  /** With its path, a web page finds the pictures beside it. */
  convert:
    ask('external-file:convert')<
      (bytes: Uint8Array, name?: string, filePath?: string) => ResultEnvelope<ConvertedDocument>
    >(),
  /** Stores the pictures that the text of a Markdown file names, from where the file lies. */
  importMarkdown: ask('external-file:import-markdown')<
    (text: string, filePath: string) => ResultEnvelope<MarkdownImport>
  >(),
  /** The preview of text that is not saved yet. */
  render: ask('external-file:render')<(filePath: string, text: string) => ResultEnvelope<ExternalPreview>>(),
  write:
    ask('external-file:write')<
      (
        filePath: string,
        text: string,
        options?: ExternalWriteOptions,
      ) => ResultEnvelope<ExternalTextWritten | ExternalConflict>
    >(),
  writeWhiteboard: ask('external-file:write-whiteboard')<
    (
      filePath: string,
      scene: ExternalScene,
      options?: ExternalWriteOptions,
    ) => ResultEnvelope<ExternalFileWritten | ExternalConflict>
  >(),
  /** Opens the chosen files in windows of their own and answers their paths. */
  showOpenDialog: ask('external-file:show-open-dialog')<() => ResultEnvelope<readonly string[]>>(),
  getFileTypes: ask('external-file:get-file-types')<() => ResultEnvelope<ExternalFileTypes>>(),
  /** Ids as a list or joined by ",". Answers those that are enabled now. */
  setFileTypes: request('external-file:set-file-types')<
    (ids: readonly string[] | string) => ResultEnvelope<readonly string[]>
  >(),
  reveal: ask('external-file:reveal')<(filePath: string) => ResultEnvelope>(),
  /** Opens a note in the main window. */
  showNote: ask('external-file:show-note')<(noteId: number) => ResultEnvelope>(),
  copyText: ask('external-file:copy-text')<(text: string) => ResultEnvelope<true>>(),
  readClipboard: ask('external-file:read-clipboard')<() => ResultEnvelope<string>>(),
} as const;
