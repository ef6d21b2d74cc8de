/*
 * Lists the files of a folder, turns each into a note and saves the notes in batches within one
 * `createMany` call. `importFolder` waits for its turn, scans the folder and hands `importEach`
 * the steps that load, read and describe a file. `importEach` tells of each file, gathers what was
 * read and passes it to `saveBatch`, which matches the answers to the files. The counts in
 * `this.stats` belong to the instance and grow from batch to batch, so they are complete only when
 * the last batch is saved.
 */
import path from 'node:path';
import { setImmediate } from 'node:timers/promises';
import { errorMessage } from '../../../../common/errorMessage';
import type { TransferStats } from '../../../../common/types/files/obsidian';
import type { NewNote, NoteRecord } from '../../../../common/types/notes/note';
import type { ResultEnvelope } from '../../../../common/types/result';
import { extensionOf, isFile } from '../../../utils/files/filePaths';
import { type ArrivingNote, type CreateNotes, isFull } from '../../notes/importNotes';
import { BaseProcessor } from '../BaseProcessor';
import { listFiles } from './listFiles';
import { readAhead } from './readAhead';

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

/**
 * `load` and `read` are apart so that files can be loaded ahead while their notes are still made
 * one after another, in the order of the files.
 */
interface ImportSteps<Content, Saved> {
  readonly phase?: 'importing';
  /** Called for some files ahead of the one in work. */
  readonly load: (filePath: string) => Promise<Content>;
  /** Nothing skips the file. */
  readonly read: (content: Content, filePath: string) => Promise<ArrivingNote | undefined>;
  readonly describe: (filePath: string, note: NoteRecord) => Saved;
  /** Called after the last file, before the figures are told. */
  readonly finish?: () => void;
}

/** With its note or an error, or neither when it is skipped. */
interface ReadFile {
  readonly filePath: string;
  readonly note?: ArrivingNote;
  readonly error?: string;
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
    // The scan and the counts belong inside the turn: `this.stats` is shared by all runs of this
    // importer, and a second run would otherwise overwrite the `totalFiles` of the first.
    return this.runInTurn(async () => {
      const files = await this.scanFolder(folderPath, options.recursive, options.filter);
      this.stats.totalFiles = files.length;
      this.emit('import-started', { totalFiles: files.length });
      const results = await this.importEach(files, {
        load: (filePath) => this.readFile(filePath),
        read: (content, filePath) => this.parseFile(content, filePath),
        describe: (filePath) => ({ filePath, success: true }),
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
    // A missing file becomes a warning and a failed copy an error. Either way the answer is
    // undefined and nothing is thrown, so one picture doesn't cost the whole note.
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
  protected async importEach<Content, Saved extends SavedFile>(
    files: readonly string[],
    steps: ImportSteps<Content, Saved>,
  ): Promise<(Saved | FailedFile)[]> {
    const { phase } = steps;
    const results = await this.noteService.createMany(async (create) => {
      const saved: (Saved | FailedFile)[] = [];
      let batch: ReadFile[] = [];
      const saveBatch = async () => {
        saved.push(...(await this.saveBatch(batch, create, steps.describe)));
        batch = [];
        await setImmediate(); // Thousands of notes must not hold up everything else.
      };
      for (const { filePath, number, content } of readAhead(files, steps.load)) {
        this.emit('file-processing', {
          filePath,
          current: number,
          total: files.length,
          ...(phase && { phase }),
        });
        try {
          // `content` is still a promise. Awaiting it inside the `try` makes a file that can't be
          // loaded an error of that file alone, like one that `read` refuses.
          batch.push({ filePath, note: await steps.read(await content, filePath) });
        } catch (error) {
          batch.push({ filePath, error: errorMessage(error) });
        }
        // Failed and skipped files don't fill a batch, but they stay in it, so that the results
        // keep the order of the files.
        if (isFull(notesOf(batch))) await saveBatch();
      }
      // What is left must be saved before `createMany` gets its result. Without any files this
      // passes on an empty list.
      await saveBatch();
      return saved;
    });
    steps.finish?.();
    this.emit('import-completed', this.getStats());
    return results;
  }

  private async saveBatch<Saved>(
    batch: readonly ReadFile[],
    create: CreateNotes,
    describe: ImportSteps<unknown, Saved>['describe'],
  ): Promise<(Saved | FailedFile)[]> {
    // There is one answer for each note and none for a failed or skipped file, so the iterator
    // moves on only where there is a note. With a note for a, an error for b and a note for c,
    // `create` gets two notes: a takes the first answer, c the second.
    const answers = (await create(notesOf(batch))).values();
    return batch.flatMap(({ filePath, note, error }): (Saved | FailedFile)[] => {
      if (!note && error === undefined) {
        this.stats.skippedCount++;
        this.addWarning(filePath, '文件被跳过');
        return [];
      }
      const answer = note ? answers.next().value : undefined;
      if (answer?.success && answer.data) {
        this.stats.successCount++;
        return [describe(filePath, answer.data)];
      }
      // An error from reading comes first, then what the answer says, then a general text where
      // neither gives a reason.
      const reason = error ?? ((!answer?.success && answer?.error) || '保存笔记失败');
      this.stats.errorCount++;
      this.addError(filePath, reason);
      return [{ filePath, success: false, error: reason }];
    });
  }
}

function notesOf(batch: readonly ReadFile[]): readonly ArrivingNote[] {
  return batch.flatMap(({ note }) => note ?? []);
}
