import { EventEmitter } from 'node:events';
import { mkdir, open } from 'node:fs/promises';
import { Errands } from '../../../common/Errands';
import type { TransferIssue, TransferStats, VaultEvents } from '../../../common/types/files/obsidian';
import { writeFileAtomic } from '../../utils/files/atomicFile';
import type { ImageService } from '../images/ImageService';
import type { NoteService } from '../notes/NoteService';
import { readTextFile } from './readTextFile';

interface ProcessorEvents {
  error: [issue: Omit<TransferIssue, 'timestamp'>];
  warning: [issue: Omit<TransferIssue, 'timestamp'>];
  'import-started': [start: VaultEvents['obsidian-import-started']];
  'file-processing': [progress: VaultEvents['obsidian-import-file-processing']];
  'import-completed': [stats: TransferStats];
  'import-error': [failure: { readonly error: string }];
  'export-started': [start: VaultEvents['obsidian-export-started']];
  'note-processing': [progress: VaultEvents['obsidian-export-note-processing']];
  'export-completed': [stats: TransferStats];
  'export-error': [failure: { readonly error: string }];
}

/** The figures of a run while they are counted. */
interface ProcessorStats {
  totalFiles: number;
  totalNotes: number;
  successCount: number;
  errorCount: number;
  skippedCount: number;
  readonly errors: TransferIssue[];
  readonly warnings: TransferIssue[];
}

/** What importers and exporters have in common: the figures and problems of a run, and the work with files. */
export class BaseProcessor extends EventEmitter<ProcessorEvents> {
  protected stats = createStats();
  private readonly runs = new Errands();

  constructor(
    protected readonly noteService: Pick<NoteService, 'createNote' | 'createMany' | 'getNotes' | 'noteDAO'>,
    protected readonly imageStorageService?: Pick<ImageService, 'saveImage' | 'saveImageFromPath'>,
  ) {
    super();
  }

  resetStats(): void {
    this.stats = createStats();
  }

  /** Counts nothing: one file can have several errors. */
  addError(context: string, message: string): void {
    this.stats.errors.push({ context, message, timestamp: Date.now() });
    // An emitter throws an "error" that nobody hears.
    if (this.listenerCount('error') > 0) this.emit('error', { context, message });
  }

  addWarning(context: string, message: string): void {
    this.stats.warnings.push({ context, message, timestamp: Date.now() });
    this.emit('warning', { context, message });
  }

  getStats(): TransferStats {
    return { ...this.stats };
  }

  /** Makes a text fit for the name of one file or folder. */
  sanitizeFileName(text: string): string {
    return text
      .replace(/[<>:"/\\|?*]|[^ -\uffff]/g, '-')
      .replace(/\s+/g, ' ')
      .trim();
  }

  async ensureDir(folder: string): Promise<void> {
    await mkdir(folder, { recursive: true });
  }

  writeFile(file: string, text: string): Promise<void> {
    return writeFileAtomic(file, text);
  }

  async copyFile(source: string, destination: string): Promise<void> {
    const handle = await open(source);
    try {
      await writeFileAtomic(destination, handle.createReadStream());
    } finally {
      await handle.close();
    }
  }

  readFile(file: string): Promise<string> {
    return readTextFile(file);
  }

  /** The figures live in the instance, so a run waits for the one before it and then begins with fresh ones. */
  protected runInTurn<Result>(work: () => Promise<Result>): Promise<Result> {
    return this.runs.run(() => {
      this.resetStats();
      return work();
    });
  }
}

function createStats(): ProcessorStats {
  return {
    totalFiles: 0,
    totalNotes: 0,
    successCount: 0,
    errorCount: 0,
    skippedCount: 0,
    errors: [],
    warnings: [],
  };
}
