import { request } from '../bridgeMembers';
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
} from '../types/files/externalFile';
import type { ResultEnvelope } from '../types/result';

/** Files from outside. Paths work only after the system or the open dialog has handed them to the program. */
export const externalFilesMembers = {
  stageDraft:
    request('external-file:stage-draft')<
      (filePath: string, draft: ExternalDraft) => ResultEnvelope<{ readonly token: string }>
    >(),
  /** Leaves a draft with another token. */
  clearDraft: request('external-file:clear-draft')<(filePath: string, token: string) => ResultEnvelope>(),
  read: request('external-file:read')<(filePath: string) => ResultEnvelope<ExternalFile>>(),
  convert:
    request('external-file:convert')<
      (bytes: Uint8Array, name?: string) => ResultEnvelope<ConvertedDocument>
    >(),
  /** The preview of text that is not saved yet. */
  render:
    request('external-file:render')<(filePath: string, text: string) => ResultEnvelope<ExternalPreview>>(),
  write:
    request('external-file:write')<
      (
        filePath: string,
        text: string,
        options?: ExternalWriteOptions,
      ) => ResultEnvelope<ExternalTextWritten | ExternalConflict>
    >(),
  writeWhiteboard: request('external-file:write-whiteboard')<
    (
      filePath: string,
      scene: ExternalScene,
      options?: ExternalWriteOptions,
    ) => ResultEnvelope<ExternalFileWritten | ExternalConflict>
  >(),
  /** Opens the chosen files in windows of their own and answers their paths. */
  showOpenDialog: request('external-file:show-open-dialog')<() => ResultEnvelope<readonly string[]>>(),
  getFileTypes: request('external-file:get-file-types')<() => ResultEnvelope<ExternalFileTypes>>(),
  /** Ids as a list or joined by ",". Answers those that are enabled now. */
  setFileTypes: request('external-file:set-file-types')<
    (ids: readonly string[] | string) => ResultEnvelope<readonly string[]>
  >(),
  reveal: request('external-file:reveal')<(filePath: string) => ResultEnvelope>(),
  /** Opens a note in the main window. */
  showNote: request('external-file:show-note')<(noteId: number) => ResultEnvelope>(),
  copyText: request('external-file:copy-text')<(text: string) => ResultEnvelope<true>>(),
  readClipboard: request('external-file:read-clipboard')<() => ResultEnvelope<string>>(),
} as const;
