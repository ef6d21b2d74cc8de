import type { NoteRecord } from '../notes/note';
import type { TagsInput } from '../notes/tag';

/** All notes of an export, as they are stored. */
export interface NotesExport {
  readonly version: string;
  /** ISO 8601. */
  readonly timestamp: string;
  readonly totalNotes: number;
  readonly notes: readonly NoteRecord[];
}

export interface NotesExportOptions {
  readonly format?: 'json';
  readonly includeDeleted?: boolean;
  readonly category?: string | null;
}

/** A note that another program or an earlier export wrote. */
export interface ImportedNote {
  readonly title?: string;
  readonly content?: string;
  readonly tags?: TagsInput;
  readonly category?: string;
  readonly created_at?: string | number | null;
  readonly updated_at?: string | number | null;
  readonly createdAt?: string | number | null;
  readonly updatedAt?: string | number | null;
}

export interface ImportReport {
  readonly successCount: number;
  readonly errorCount: number;
  /** The first few messages. */
  readonly errors: readonly string[];
}

/** What a file of the program's first generation says about itself, and how much it holds. */
export interface V1ImportInfo {
  readonly version: string;
  readonly exportTime?: string;
  readonly appVersion?: string;
  readonly notesCount: number;
  readonly todosCount: number;
}

export interface V1ImportDetails {
  readonly notes: ImportReport;
  readonly todos: ImportReport;
  readonly settings: { readonly success: boolean; readonly error: string | null };
}

export interface V1ImportReport {
  readonly isV1Import: true;
  readonly importInfo: V1ImportInfo;
  /** Notes and todos together, as in `totalErrors`. */
  readonly totalImported: number;
  readonly totalErrors: number;
  readonly details: V1ImportDetails;
  readonly message: string;
}

/** `'details' in report` tells the two apart. */
export type NotesFileImport = ImportReport | V1ImportReport;

export type NoteFileFormat = 'json' | 'csv' | 'txt' | 'md';

export interface NotesFileExportOptions {
  readonly format?: NoteFileFormat;
  readonly includeDeleted?: boolean;
  readonly category?: string | null;
  /** Without it, the user is asked. */
  readonly filePath?: string;
}

export interface NotesFileExport {
  readonly filePath: string;
  readonly format: NoteFileFormat;
  readonly count: number;
}

export interface NotesFileImportOptions {
  /** Without it, the user is asked. */
  readonly filePath?: string;
  /** Without it, the file's extension tells. */
  readonly format?: NoteFileFormat;
}

export interface FolderImportReport {
  readonly folderPath: string;
  readonly totalFiles: number;
  readonly totalSuccess: number;
  readonly totalErrors: number;
  /** The first few messages, each with the name of its file. */
  readonly errors: readonly string[];
}

interface FileFormatDescription {
  readonly name: string;
  /** Without a dot. */
  readonly extensions: readonly string[];
  readonly description: string;
}

export type NoteFileFormats = Readonly<Record<NoteFileFormat, FileFormatDescription>>;
