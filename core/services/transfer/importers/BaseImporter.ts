import path from 'node:path';
import { errorMessage } from '../../../../common/errorMessage';
import type { TransferStats } from '../../../../common/types/files/obsidian';
import type { NewNote, NoteRecord } from '../../../../common/types/notes/note';
import type { ResultEnvelope } from '../../../../common/types/result';
import { extensionOf, isFile } from '../../../utils/files/filePaths';
import { BaseProcessor } from '../BaseProcessor';
import { listFiles } from './listFiles';

type FileFilter = (filePath: string) => boolean;

interface FolderOptions {
  readonly recursive?: boolean;
  readonly filter?: FileFilter;
}

interface SavedFile {
  readonly filePath: string;
  readonly success: true;
}

interface FailedFile {
  readonly filePath: string;
  readonly success: false;
  readonly error: string;
}

interface FolderResult extends TransferStats {
  readonly results: readonly (SavedFile | FailedFile)[];
}

/** Makes notes of the files of a folder. A subclass says what a file means. */
export class BaseImporter extends BaseProcessor {
  async import(_options: unknown): Promise<ResultEnvelope<TransferStats>> {
    throw new Error('子类必须实现 import 方法');
  }

  /** Nothing skips the file. */
  async parseFile(_content: string, _filePath: string): Promise<NewNote | undefined> {
    throw new Error('子类必须实现 parseFile 方法');
  }

  isSupportedFile(filePath: string): boolean {
    return this.getSupportedExtensions().includes(extensionOf(filePath));
  }

  /** Fails when a folder can't be listed. */
  importFolder(folderPath: string, options: FolderOptions = {}): Promise<ResultEnvelope<FolderResult>> {
    return this.runInTurn(async () => {
      const files = await this.scanFolder(folderPath, options.recursive, options.filter);
      this.stats.totalFiles = files.length;
      this.emit('import-started', { totalFiles: files.length });
      const results = await this.importEach(files, async (filePath) => {
        const note = await this.parseFile(await this.readFile(filePath), filePath);
        if (!note) return undefined;
        await this.saveOrFail(note);
        return { filePath, success: true };
      });
      return { success: true, data: { ...this.getStats(), results } };
    });
  }

  async scanFolder(folderPath: string, recursive = true, filter?: FileFilter): Promise<string[]> {
    const files = await listFiles(folderPath, { recursive });
    return files.filter((file) => this.isSupportedFile(file) && (!filter || filter(file)));
  }

  saveNote(note: NewNote): Promise<ResultEnvelope<NoteRecord>> {
    return this.noteService.createNote(note);
  }

  /** Stores a picture and answers its path for the note's text; otherwise it records why not. */
  async processImage(imagePath: string, sourceFolder: string): Promise<string | undefined> {
    if (!this.imageStorageService) {
      this.addWarning('processImage', '图片存储服务不可用');
      return undefined;
    }
    try {
      const fullPath = path.isAbsolute(imagePath) ? imagePath : path.join(sourceFolder, imagePath);
      if (await isFile(fullPath)) {
        return await this.imageStorageService.saveImageFromPath(fullPath, path.basename(fullPath));
      }
      this.addWarning('processImage', `图片不存在: ${fullPath}`);
    } catch (error) {
      this.addError(`处理图片失败: ${imagePath}`, errorMessage(error));
    }
    return undefined;
  }

  getName(): string {
    return 'Base Importer';
  }

  getDescription(): string {
    return '通用导入器基类';
  }

  getSupportedExtensions(): readonly string[] {
    return ['.md', '.markdown', '.txt'];
  }

  /** Goes through the files, counts and tells how far it is. One that fails doesn't hold up the others. */
  protected async importEach<Saved extends SavedFile>(
    files: readonly string[],
    importFile: (filePath: string) => Promise<Saved | undefined>,
    progress: { readonly phase?: 'importing' } = {},
  ): Promise<(Saved | FailedFile)[]> {
    const results: (Saved | FailedFile)[] = [];
    for (const [index, filePath] of files.entries()) {
      this.emit('file-processing', { filePath, current: index + 1, total: files.length, ...progress });
      try {
        const saved = await importFile(filePath);
        if (saved) {
          this.stats.successCount++;
          results.push(saved);
        } else {
          this.stats.skippedCount++;
          this.addWarning(filePath, '文件被跳过');
        }
      } catch (error) {
        this.stats.errorCount++;
        this.addError(filePath, errorMessage(error));
        results.push({ filePath, success: false, error: errorMessage(error) });
      }
    }
    this.emit('import-completed', this.getStats());
    return results;
  }

  protected async saveOrFail(note: NewNote): Promise<NoteRecord> {
    const answer = await this.saveNote(note);
    if (answer.success && answer.data) return answer.data;
    throw new Error((!answer.success && answer.error) || '保存笔记失败');
  }
}
