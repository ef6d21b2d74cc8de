/*
 * Runs a whole vault export: it merges the options into the kept settings, fetches the notes for
 * the filters and hands them one by one to a VaultWriter made for this run. Progress goes out as
 * events, while the counts gather in the stats that end up in the result. A note that fails
 * becomes an entry in the results and the run goes on; a failure outside the single notes ends the
 * run with an unsuccessful envelope.
 */
import { errorMessage } from '../../../../common/errorMessage';
import type {
  ExportedNote,
  VaultExportConfig,
  VaultExportOptions,
  VaultExportResult,
} from '../../../../common/types/files/obsidian';
import type { NoteRecord } from '../../../../common/types/notes/note';
import type { ResultEnvelope } from '../../../../common/types/result';
import { BaseExporter } from './BaseExporter';
import { VaultWriter } from './obsidian/VaultWriter';

type RunOptions = VaultExportOptions & { readonly exportPath: string };

const DEFAULT_CONFIG: VaultExportConfig = {
  attachmentFolder: 'attachments',
  useFrontMatter: true,
  useWikiLinks: true,
  useCategories: true,
  exportImages: true,
  exportWhiteboards: true,
  dateFormat: 'YYYY-MM-DD HH:mm:ss',
};

/** Writes notes into a folder as a vault, beside whatever is there already. */
export class ObsidianExporter extends BaseExporter {
  /**
   * Settings outlast a run: what one export passes in still holds for the next one that leaves it
   * out. The defaults stay unchanged, since an update puts a new object in their place.
   */
  private config = DEFAULT_CONFIG;

  override export(options: RunOptions): Promise<ResultEnvelope<VaultExportResult>> {
    return this.runInTurn(async () => {
      try {
        this.updateConfig(options.config);
        return { success: true, data: await this.exportVault(options) };
      } catch (error) {
        const failure = { error: errorMessage(error) };
        this.emit('export-error', failure);
        return { success: false, ...failure };
      }
    });
  }

  override getName(): string {
    return 'Obsidian Exporter';
  }

  override getDescription(): string {
    return 'Export notes to Obsidian-compatible Markdown format with Front-matter and WikiLinks';
  }

  override getSupportedFormat(): string {
    return 'obsidian-markdown';
  }

  getConfig(): VaultExportConfig {
    return { ...this.config };
  }

  updateConfig(config?: Partial<VaultExportConfig>): void {
    // A key that is present but undefined still overwrites the earlier value; a missing config
    // changes nothing.
    this.config = { ...this.config, ...config };
  }

  private async exportVault({ exportPath, filters }: RunOptions): Promise<VaultExportResult> {
    const vault = new VaultWriter(exportPath, this.config, this);
    const notes = await this.getNotes(filters);
    this.stats.totalNotes = notes.length;
    this.emit('export-started', { totalNotes: notes.length, exportPath });
    await this.createExportDirectory(exportPath);
    if (this.config.exportImages) await this.ensureDir(vault.attachmentsPath);
    // Has to come before the loop: the first note may link to the last, whose file name must be
    // settled by then.
    await vault.placeNotes(notes);

    const results: ExportedNote[] = [];
    for (const [index, note] of notes.entries()) {
      this.emit('note-processing', {
        noteId: note.id,
        title: note.title,
        current: index + 1,
        total: notes.length,
      });
      results.push(await this.exportAndCount(note, vault));
    }
    await vault.createObsidianConfig();
    this.emit('export-completed', this.getStats());
    return { ...this.getStats(), exportPath, results };
  }

  private async exportAndCount(note: NoteRecord, vault: VaultWriter): Promise<ExportedNote> {
    try {
      const result = await vault.exportNote(note);
      // A result that is unsuccessful without a throw comes from a drawing that yielded no file,
      // so it counts as skipped.
      this.stats[result.success ? 'successCount' : 'skippedCount']++;
      return result;
    } catch (error) {
      this.stats.errorCount++;
      this.addError(`导出笔记失败: ${note.title}`, errorMessage(error));
      return { noteId: note.id, title: note.title, success: false, error: errorMessage(error) };
    }
  }
}
