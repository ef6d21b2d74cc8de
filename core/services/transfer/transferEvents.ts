/*
 * Types the events that tell of imports and exports, and passes the events of a processor on to
 * the service under the names its listeners know. Payloads go through unchanged. The relays have
 * to be attached before the processor starts, as an event sent earlier reaches nobody.
 */
import type { EventEmitter } from 'node:events';
import type {
  FolderImportReport,
  ImportReport,
  NoteFileFormat,
  NotesFileExport,
  V1ImportDetails,
  V1ImportInfo,
} from '../../../common/types/files/noteTransfer';
import type { VaultEvents } from '../../../common/types/files/obsidian';
import type { BaseProcessor } from './BaseProcessor';

export interface NotesSource {
  readonly format: NoteFileFormat;
  readonly filePath: string;
}

/**
 * Each payload is wrapped in a tuple, because EventEmitter takes the list of a listener's
 * arguments for each name.
 */
export type TransferEvents = { [Name in keyof VaultEvents]: [payload: VaultEvents[Name]] } & {
  'notes-exported': [written: NotesFileExport];
  'notes-imported': [read: NotesSource & ImportReport];
  'v1-data-imported': [
    read: NotesSource & { readonly importInfo: V1ImportInfo; readonly results: V1ImportDetails },
  ];
  'settings-exported': [written: { readonly filePath: string }];
  'settings-imported': [read: { readonly filePath: string }];
  'folder-imported': [totals: Omit<FolderImportReport, 'errors'>];
};

/**
 * Nothing here removes the listeners, so a second call with the same pair would deliver each event
 * twice.
 */
export function relayImportEvents(importer: BaseProcessor, service: EventEmitter<TransferEvents>): void {
  importer.on('import-started', (start) => service.emit('obsidian-import-started', start));
  importer.on('file-processing', (progress) => service.emit('obsidian-import-file-processing', progress));
  importer.on('import-completed', (stats) => service.emit('obsidian-import-completed', stats));
  importer.on('import-error', (failure) => service.emit('obsidian-import-error', failure));
  // Shares its target with 'import-error', so listeners of that one name get both kinds of
  // payload.
  importer.on('error', (issue) => service.emit('obsidian-import-error', issue));
  importer.on('warning', (issue) => service.emit('obsidian-import-warning', issue));
}

export function relayExportEvents(exporter: BaseProcessor, service: EventEmitter<TransferEvents>): void {
  exporter.on('export-started', (start) => service.emit('obsidian-export-started', start));
  exporter.on('note-processing', (progress) => service.emit('obsidian-export-note-processing', progress));
  exporter.on('export-completed', (stats) => service.emit('obsidian-export-completed', stats));
  exporter.on('export-error', (failure) => service.emit('obsidian-export-error', failure));
  // As with imports, both kinds of error arrive under one name.
  exporter.on('error', (issue) => service.emit('obsidian-export-error', issue));
  exporter.on('warning', (issue) => service.emit('obsidian-export-warning', issue));
}
