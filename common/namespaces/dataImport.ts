import { ask, request } from '../bridgeMembers';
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
  selectFile: ask('data:select-file')<() => string | null>(),
  exportNotes:
    ask('data:export-notes')<(options?: NotesFileExportOptions) => ResultEnvelope<NotesFileExport>>(),
  exportSettings:
    ask('data:export-settings')<(filePath?: string) => ResultEnvelope<{ readonly filePath: string }>>(),
  importNotes:
    request('data:import-notes')<(options?: NotesFileImportOptions) => ResultEnvelope<NotesFileImport>>(),
  importSettings: request('data:import-settings')<(filePath?: string) => ResultEnvelope<SettingRecords>>(),
  importFolder: request('data:import-folder')<() => ResultEnvelope<FolderImportReport>>(),
  getSupportedFormats: ask('data:get-supported-formats')<() => NoteFileFormats>(),
  getStats:
    ask('data:get-stats')<() => { readonly supportedFormats: number; readonly formats: NoteFileFormats }>(),
} as const;
