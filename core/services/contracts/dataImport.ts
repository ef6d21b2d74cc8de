import type {
  ExporterDescription,
  ImporterDescription,
  VaultExportConfig,
  VaultImportConfig,
} from '../../../common/types/obsidian';
import type { Answering } from './answering';

/** What pages need of the import and export of files. */
export interface DataImportContract {
  selectFile: Answering<'data:select-file'>;
  exportNotes: Answering<'data:export-notes'>;
  exportSettings: Answering<'data:export-settings'>;
  importNotes: Answering<'data:import-notes'>;
  importSettings: Answering<'data:import-settings'>;
  importFolder: Answering<'data:import-folder'>;
  getSupportedFormats: Answering<'data:get-supported-formats'>;
  getStats: Answering<'data:get-stats'>;
  importObsidianVault: Answering<'data:import-obsidian-vault'>;
  exportToObsidian: Answering<'data:export-to-obsidian'>;

  /** Null where nothing has this name; "obsidian" is the only one, here and below. */
  getImporterConfig(name: string): VaultImportConfig | null;
  getExporterConfig(name: string): VaultExportConfig | null;
  /** Merges; false where nothing has this name. */
  updateImporterConfig(name: string, config: Partial<VaultImportConfig>): boolean;
  updateExporterConfig(name: string, config: Partial<VaultExportConfig>): boolean;
  getAvailableImportersAndExporters(): {
    readonly importers: readonly ImporterDescription[];
    readonly exporters: readonly ExporterDescription[];
  };
}

export interface DataImportServices {
  dataImportService?: DataImportContract;
}
