import { request } from '../bridgeMembers';
import type {
  FolderImportReport,
  NoteFileFormats,
  NotesFileExport,
  NotesFileExportOptions,
  NotesFileImport,
  NotesFileImportOptions,
} from '../types/files/noteTransfer';
import type { ResultEnvelope } from '../types/result';
import type { SettingRecords } from '../types/system/setting';

/** Notes and settings to and from files. Where no path is given, the user is asked. */
export const dataImportMembers = {
  /** Null when the user cancels. */
  selectFile: request('data:select-file')<() => string | null>(),
  exportNotes:
    request('data:export-notes')<(options?: NotesFileExportOptions) => ResultEnvelope<NotesFileExport>>(),
  exportSettings:
    request('data:export-settings')<(filePath?: string) => ResultEnvelope<{ readonly filePath: string }>>(),
  importNotes:
    request('data:import-notes')<(options?: NotesFileImportOptions) => ResultEnvelope<NotesFileImport>>(),
  importSettings: request('data:import-settings')<(filePath?: string) => ResultEnvelope<SettingRecords>>(),
  importFolder: request('data:import-folder')<() => ResultEnvelope<FolderImportReport>>(),
  getSupportedFormats: request('data:get-supported-formats')<() => NoteFileFormats>(),
  getStats:
    request('data:get-stats')<
      () => { readonly supportedFormats: number; readonly formats: NoteFileFormats }
    >(),
} as const;
