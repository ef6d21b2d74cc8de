import type { NoteListOptions, NoteRecord } from '../notes/note';

/** How vaults are read. Changes stay for later runs. */
export interface VaultImportConfig {
  readonly attachmentFolders: readonly string[];
  /** With the dot. */
  readonly imageExtensions: readonly string[];
  readonly convertWikiLinks: boolean;
  readonly preserveFrontMatter: boolean;
  readonly followLinks: boolean;
}

/** How vaults are written. Changes stay for later runs. */
export interface VaultExportConfig {
  readonly attachmentFolder: string;
  readonly useFrontMatter: boolean;
  readonly useWikiLinks: boolean;
  readonly useCategories: boolean;
  readonly exportImages: boolean;
  readonly exportWhiteboards: boolean;
  readonly dateFormat: string;
}

export interface VaultImportOptions {
  /** Without it, the user is asked. */
  readonly folderPath?: string;
  readonly config?: Partial<VaultImportConfig>;
  readonly importAttachments?: boolean;
  /** The first folder below the vault becomes the note's category. */
  readonly createCategories?: boolean;
}

export interface VaultExportOptions {
  /** Without it, the user is asked. */
  readonly exportPath?: string;
  readonly filters?: NoteListOptions;
  readonly config?: Partial<VaultExportConfig>;
}

/** The figures of one run. */
export interface TransferStats {
  readonly totalFiles: number;
  readonly totalNotes: number;
  readonly successCount: number;
  readonly errorCount: number;
  readonly skippedCount: number;
  readonly errors: readonly TransferIssue[];
  readonly warnings: readonly TransferIssue[];
}

export interface TransferIssue {
  /** The file, the note or the step it happened in. */
  readonly context: string;
  readonly message: string;
  /** Milliseconds since the epoch. */
  readonly timestamp: number;
}

export interface VaultImportResult extends TransferStats {
  readonly results: readonly ImportedFile[];
  /** File names without extension, with the ids of their notes. */
  readonly linkMap: Readonly<Record<string, number>>;
}

type ImportedFile =
  | {
      readonly success: true;
      readonly filePath: string;
      readonly noteId: number;
      /** Pages get it without its text. */
      readonly data: Omit<NoteRecord, 'content'> & Partial<Pick<NoteRecord, 'content'>>;
    }
  | { readonly success: false; readonly filePath: string; readonly error: string };

export interface VaultExportResult extends TransferStats {
  readonly exportPath: string;
  readonly results: readonly ExportedNote[];
}

export type ExportedNote = { readonly noteId: number; readonly title: string } & (
  | {
      readonly success: true;
      readonly filePath: string;
      /** The drawing that belongs to the note of a whiteboard. */
      readonly excalidrawPath?: string;
    }
  /** An empty whiteboard. */
  | { readonly success: false; readonly skipped: true }
  | { readonly success: false; readonly skipped?: undefined; readonly error: string }
);

export interface ImporterDescription {
  readonly name: string;
  readonly displayName: string;
  readonly description: string;
  /** With the dot. */
  readonly supportedExtensions: readonly string[];
}

export interface ExporterDescription {
  readonly name: string;
  readonly displayName: string;
  readonly description: string;
  readonly supportedFormat: string;
}

/** The whole run failed, or one file or note of it. */
type TransferError = { readonly error: string } | Omit<TransferIssue, 'timestamp'>;

/** The progress of a run. */
export interface VaultEvents {
  'obsidian-import-started': { readonly totalFiles: number; readonly vaultPath?: string };
  /** `current` counts from 1, here and below. */
  'obsidian-import-file-processing': {
    readonly filePath: string;
    readonly current: number;
    readonly total: number;
    readonly phase?: 'importing';
  };
  'obsidian-import-completed': TransferStats;
  'obsidian-import-error': TransferError;
  'obsidian-import-warning': Omit<TransferIssue, 'timestamp'>;
  'obsidian-export-started': { readonly totalNotes: number; readonly exportPath: string };
  'obsidian-export-note-processing': {
    readonly noteId: number;
    readonly title: string;
    readonly current: number;
    readonly total: number;
  };
  'obsidian-export-completed': TransferStats;
  'obsidian-export-error': TransferError;
  'obsidian-export-warning': Omit<TransferIssue, 'timestamp'>;
}
