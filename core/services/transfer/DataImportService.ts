import { EventEmitter } from 'node:events';
import { readdir } from 'node:fs/promises';
import type {
  FolderImportReport,
  NoteFileFormats,
  NotesFileExport,
  NotesFileExportOptions,
  NotesFileImport,
  NotesFileImportOptions,
} from '../../../common/types/files/noteTransfer';
import type {
  VaultExportConfig,
  VaultExportOptions,
  VaultExportResult,
  VaultImportConfig,
  VaultImportOptions,
  VaultImportResult,
} from '../../../common/types/files/obsidian';
import type { ResultEnvelope } from '../../../common/types/result';
import type { SettingRecords } from '../../../common/types/system/setting';
import { getShell } from '../../shell';
import { writeFileAtomic } from '../../utils/files/atomicFile';
import { realPathInside } from '../../utils/files/realPathInside';
import { attempt, logged } from '../attempt';
import type { ImageService } from '../images/ImageService';
import type { NoteService } from '../notes/NoteService';
import type { SettingsService } from '../settings/SettingsService';
import type { TodoService } from '../todos/TodoService';
import { ObsidianExporter } from './exporters/ObsidianExporter';
import { ObsidianImporter } from './importers/ObsidianImporter';
import { findFormat, isFormat, supportedFormats } from './noteFiles/formats';
import { importFiles } from './noteFiles/importFiles';
import { importV1Export } from './noteFiles/importV1Export';
import { readNotes } from './noteFiles/readNotes';
import type { V1Export } from './noteFiles/readV1Export';
import { writeNotes } from './noteFiles/writeNotes';
import { PathQuestions } from './PathQuestions';
import { readTextFile } from './readTextFile';
import {
  type NotesSource,
  relayExportEvents,
  relayImportEvents,
  type TransferEvents,
} from './transferEvents';

type Answer<Data> = Promise<ResultEnvelope<Data>>;

/**
 * Cancelling is answered as a failure, so a caller can tell it from a real one by this text only.
 */
const IMPORT_CANCELLED = { success: false, error: '用户取消导入' } as const;
const LEADS_OUT = { success: false, error: '链接指向文件夹之外的文件，未导入' } as const;
const EXPORT_CANCELLED = { success: false, error: '用户取消导出' } as const;

/** Moves notes and settings between the program and files or vaults. Where no path is given, it asks the user. */
export class DataImportService extends EventEmitter<TransferEvents> {
  /**
   * The keys are the names that the methods for configuration accept. Those methods and the vault
   * import act on the same object, so a changed configuration is one that the importer itself
   * holds.
   */
  private readonly importers: { readonly obsidian: ObsidianImporter };
  private readonly exporters: { readonly obsidian: ObsidianExporter };
  private readonly ask: PathQuestions;

  constructor(
    private readonly notes: NoteService,
    private readonly settings: SettingsService,
    private readonly images: ImageService,
    private readonly todos: TodoService,
    dialogs = getShell().dialogs,
  ) {
    // The order matters: `this` exists only after `super`, and the relays need both processors to
    // be built. Without the relays nobody listening to the service would hear of the progress of a
    // vault.
    super();
    this.ask = new PathQuestions(dialogs);
    this.importers = { obsidian: new ObsidianImporter(notes, images, settings) };
    this.exporters = { obsidian: new ObsidianExporter(notes, images) };
    relayImportEvents(this.importers.obsidian, this);
    relayExportEvents(this.exporters.obsidian, this);
  }

  /** The only method that throws. */
  async selectFile(): Promise<string | null> {
    return logged('选择文件', async () => {
      // A cancelled dialog gives undefined, and the return type promises null.
      return (await this.ask.anyFile()) ?? null;
    });
  }

  exportNotes(options?: NotesFileExportOptions): Answer<NotesFileExport> {
    return attempt('导出笔记', async () => {
      const { format = 'json', includeDeleted, category } = options ?? {};
      // Checked before anything is fetched or asked, so that the user does not choose a path in
      // vain.
      if (!isFormat(format)) return { success: false, error: '不支持的导出格式' };
      // The notes are fetched as JSON data whatever the format; `writeNotes` turns them into the
      // wanted form later. The proposed name therefore ends in json, and `notesTarget` exchanges
      // that ending.
      const exported = await this.notes.exportNotes({ format: 'json', includeDeleted, category });
      if (!exported.success) return exported;
      // With `||` an empty path counts as none, and the user is asked.
      const filePath = options?.filePath || (await this.ask.notesTarget(exported.filename, format));
      if (!filePath) return EXPORT_CANCELLED;

      // The text is complete before the write begins, so a failure while making it leaves the
      // target as it was.
      await writeFileAtomic(filePath, await writeNotes(exported.data, format));
      const data = { filePath, format, count: exported.data.totalNotes };
      this.emit('notes-exported', data);
      return { success: true, data };
    });
  }

  importNotes(options?: NotesFileImportOptions): Answer<NotesFileImport> {
    return attempt('导入笔记', async () => {
      const filePath = options?.filePath || (await this.ask.notesSource());
      if (!filePath) return IMPORT_CANCELLED;
      // The choice of the caller comes first, then the file name, then plain text. A name without
      // a known format is thus read as text and not refused here.
      const format = options?.format || findFormat(filePath) || 'txt';
      if (!isFormat(format)) return { success: false, error: '不支持的文件格式' };

      const file = await readNotes(filePath, format, this.images);
      if (!file.success) return file;
      if ('v1' in file) return this.importV1(file.v1, { format, filePath });
      const answer = await this.notes.importNotes({ notes: file.notes });
      // A success without data is handed back as it is, and no event tells of it.
      if (!answer.success || !answer.data) return answer;
      this.emit('notes-imported', { format, filePath, ...answer.data });
      // The note on what was left out joins the errors of the answer only. The event above has
      // gone out without it, and the counts do not change.
      const errors = [...answer.data.errors, ...(file.leftOut ? [file.leftOut] : [])];
      return { success: true, data: { ...answer.data, errors } };
    });
  }

  /** Its own files, not those of folders in it. */
  importFolder(): Answer<FolderImportReport> {
    return attempt('批量导入', async () => {
      const folderPath = await this.ask.folderSource();
      if (!folderPath) return IMPORT_CANCELLED;
      // Names without a known format are dropped silently, so they appear neither in the totals
      // nor among the errors.
      const names = (await readdir(folderPath)).filter(findFormat);
      if (names.length === 0) return { success: false, error: '文件夹中没有支持的文件格式' };

      // Each file goes through `importNotes` and so emits an event of its own before the one for
      // the folder. The real path is compared first, because a link in the folder may lead to a
      // file elsewhere; such a file is answered with a failure and is not read.
      const { errors, ...totals } = await importFiles(folderPath, names, async (filePath) =>
        (await realPathInside(folderPath, filePath)) ? this.importNotes({ filePath }) : LEADS_OUT,
      );
      // The event carries the totals alone; the texts of the errors go only to the caller.
      this.emit('folder-imported', totals);
      return { success: true, data: { ...totals, errors } };
    });
  }

  exportSettings(givenPath?: string): Answer<{ readonly filePath: string }> {
    return attempt('导出设置', async () => {
      const exported = await this.settings.exportSettings();
      if (!exported.success) return exported;
      const filePath = givenPath || (await this.ask.settingsTarget(exported.filename));
      if (!filePath) return EXPORT_CANCELLED;
      await writeFileAtomic(filePath, JSON.stringify(exported.data, null, 2));
      this.emit('settings-exported', { filePath });
      return { success: true, data: { filePath } };
    });
  }

  importSettings(givenPath?: string): Answer<SettingRecords> {
    return attempt('导入设置', async () => {
      const filePath = givenPath || (await this.ask.settingsSource());
      if (!filePath) return IMPORT_CANCELLED;
      // A text that is not JSON throws here, before the settings have been handed anything.
      const answer = await this.settings.importSettings(JSON.parse(await readTextFile(filePath)));
      if (answer.success) this.emit('settings-imported', { filePath });
      return answer;
    });
  }

  getSupportedFormats(): NoteFileFormats {
    return supportedFormats;
  }

  getStats() {
    // These figures are about the formats, not about runs: the number is how many there are.
    return { supportedFormats: Object.keys(supportedFormats).length, formats: supportedFormats };
  }

  importObsidianVault(options?: VaultImportOptions): Answer<VaultImportResult> {
    return attempt('导入 Obsidian vault ', async () => {
      const folderPath = options?.folderPath || (await this.ask.vaultSource());
      // The path stands after the spread so that the one just chosen replaces an empty or missing
      // one in the options. The order in `exportToObsidian` has the same reason.
      return folderPath ? this.importers.obsidian.import({ ...options, folderPath }) : IMPORT_CANCELLED;
    });
  }

  exportToObsidian(options?: VaultExportOptions): Answer<VaultExportResult> {
    return attempt('导出到 Obsidian ', async () => {
      const exportPath = options?.exportPath || (await this.ask.vaultTarget());
      return exportPath ? this.exporters.obsidian.export({ ...options, exportPath }) : EXPORT_CANCELLED;
    });
  }

  getImporterConfig(name: string): VaultImportConfig | null {
    return lookUp(this.importers, name)?.getConfig() ?? null;
  }

  getExporterConfig(name: string): VaultExportConfig | null {
    return lookUp(this.exporters, name)?.getConfig() ?? null;
  }

  updateImporterConfig(name: string, config: Partial<VaultImportConfig>): boolean {
    const importer = lookUp(this.importers, name);
    importer?.updateConfig(config);
    // Tells whether the name is known, and nothing about the values: an unknown name changes
    // nothing and gives false.
    return importer !== undefined;
  }

  updateExporterConfig(name: string, config: Partial<VaultExportConfig>): boolean {
    const exporter = lookUp(this.exporters, name);
    exporter?.updateConfig(config);
    return exporter !== undefined;
  }

  getAvailableImportersAndExporters() {
    // The list is made from the registries, so each `name` in it can be passed to the
    // configuration methods as it stands.
    return {
      importers: Object.entries(this.importers).map(([name, importer]) => ({
        name,
        displayName: importer.getName(),
        description: importer.getDescription(),
        supportedExtensions: importer.getSupportedExtensions(),
      })),
      exporters: Object.entries(this.exporters).map(([name, exporter]) => ({
        name,
        displayName: exporter.getName(),
        description: exporter.getDescription(),
        supportedFormat: exporter.getSupportedFormat(),
      })),
    };
  }

  private async importV1(file: V1Export, source: NotesSource): Answer<NotesFileImport> {
    // This attempt inside that of `importNotes` exists for the text of the error. The work below
    // returns nothing but successes, so a failed answer can only stem from something thrown, and
    // it gets the V1 prefix before it goes out.
    const answer = await attempt('V1数据导入', async () => {
      const data = await importV1Export(file, {
        notes: this.notes,
        todos: this.todos,
        settings: this.settings,
      });
      this.emit('v1-data-imported', { ...source, importInfo: data.importInfo, results: data.details });
      return { success: true as const, data };
    });
    return answer.success ? answer : { success: false, error: `V1数据导入失败: ${answer.error}` };
  }
}

function lookUp<Processor>(
  registry: Readonly<Record<string, Processor>>,
  name: string,
): Processor | undefined {
  // A plain object also answers to inherited names. Without this check `constructor` would find a
  // function, and the call of `getConfig` on it would throw instead of giving null.
  return Object.hasOwn(registry, name) ? registry[name] : undefined;
}
