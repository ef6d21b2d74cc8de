/*
 * Gives exporters the notes to write and the folder to write them into, while figures, problems
 * and file work come from the class it extends. `export` and `formatNote` throw until a subclass
 * replaces them.
 */
import type { TransferStats } from '../../../../common/types/files/obsidian';
import type { NoteListOptions, NoteRecord } from '../../../../common/types/notes/note';
import type { ResultEnvelope } from '../../../../common/types/result';
import { BaseProcessor } from '../BaseProcessor';

/** Writes notes into a folder. A subclass says in which form. */
export class BaseExporter extends BaseProcessor {
  async export(_options: unknown): Promise<ResultEnvelope<TransferStats>> {
    throw new Error('子类必须实现 export 方法');
  }

  formatNote(_note: NoteRecord): string {
    throw new Error('子类必须实现 formatNote 方法');
  }

  /** All that the filters let through, however many. */
  async getNotes(filters: NoteListOptions = {}): Promise<readonly NoteRecord[]> {
    // The limit stands after the spread, so a limit that is present but undefined becomes the
    // maximum too; a limit of 0 is kept.
    const answer = await this.noteService.getNotes({
      ...filters,
      limit: filters.limit ?? Number.MAX_SAFE_INTEGER,
    });
    // A failed answer becomes an exception, so an empty list means that there were no notes, or no
    // data, and not that fetching them failed.
    if (!answer.success) throw new Error(answer.error || '获取笔记失败');
    return answer.data?.notes ?? [];
  }

  async createExportDirectory(basePath: string): Promise<string> {
    await this.ensureDir(basePath);
    return basePath;
  }

  getName(): string {
    return 'Base Exporter';
  }

  getDescription(): string {
    return '通用导出器基类';
  }

  getSupportedFormat(): string {
    return 'unknown';
  }
}
