/*
 * Turns the Markdown files of a folder into new notes, together with the images and other files
 * that they use. A run first gathers what concerns the whole vault: the images, the titles already
 * taken, and the titles that several files share. Only then does it hand importEach the callbacks
 * that parse a file, finish its text and describe the stored note. Parsing settles title,
 * category, times and tags; links, drawings and attachments follow in a second step, because they
 * need the other files. The config and the link map outlive a run, so a later one starts from what
 * the earlier one left.
 */
import { randomUUID } from 'node:crypto';
import { stat } from 'node:fs/promises';
import path from 'node:path';
import { errorMessage } from '../../../../common/errorMessage';
import type {
  VaultImportConfig,
  VaultImportOptions,
  VaultImportResult,
} from '../../../../common/types/files/obsidian';
import type { NoteRecord } from '../../../../common/types/notes/note';
import type { ResultEnvelope } from '../../../../common/types/result';
import { stemOf } from '../../../utils/files/filePaths';
import { toStoredTime } from '../../../utils/files/fileTimes';
import { storeFile } from '../../attachments/storeFile';
import type { SettingsService } from '../../settings/SettingsService';
import { findDrawingLink } from '../exporters/obsidian/drawing';
import { toNoteFileName } from '../exporters/obsidian/noteFileName';
import { changeOutsideCode, findTitle } from '../outsideCode';
import { writeTagsInHtml } from '../readHtmlBlocks';
import { BaseImporter } from './BaseImporter';
import { FileTexts } from './obsidian/FileTexts';
import { FileTitles, nameOf } from './obsidian/FileTitles';
import { findVault } from './obsidian/findVault';
import { type FrontMatter, parseFrontMatter } from './obsidian/frontMatter';
import {
  extractCategory,
  extractTags,
  extractTimes,
  isOwnExport,
  isUntitledExport,
  readTitle,
} from './obsidian/noteFields';
import { ParsedFiles, type ParsedNote } from './obsidian/ParsedFiles';
import { keepProperties } from './obsidian/properties';
import { convertWikiLinks } from './obsidian/references';
import { storeInlineImages } from './obsidian/storeInlineImages';
import { VaultImages } from './obsidian/VaultImages';
import { VaultNotes } from './obsidian/VaultNotes';

/** Where a file lies, if it is known. */
interface Place {
  readonly titles?: FileTitles;
  /** The first one below the vault. */
  readonly folder?: string;
}

/** Of a long list, the first few tell enough. */
const MAX_NAMED = 10;

type RunOptions = VaultImportOptions & { readonly folderPath: string };

/**
 * With convertWikiLinks off, a run resolves links through VaultNotes.link instead of rewriting
 * them in parse. preserveFrontMatter only decides whether meta holds the properties; the note's
 * text goes through keepProperties either way.
 */
export const VAULT_CONFIG: VaultImportConfig = {
  attachmentFolders: ['attachments', 'assets', 'files', '_resources'],
  imageExtensions: ['.png', '.jpg', '.jpeg', '.gif', '.svg', '.webp', '.bmp'],
  convertWikiLinks: false,
  preserveFrontMatter: true,
  followLinks: false,
};

/** Makes a new note of each Markdown file of a vault. Notes that exist are never changed or matched. */
export class ObsidianImporter extends BaseImporter {
  /**
   * Starts as the shared constant itself, so it must be replaced and not changed in place.
   */
  private config = VAULT_CONFIG;
  /** File names with the ids of their notes, of all runs. */
  private readonly linkMap = new Map<string, number>();

  constructor(
    notes: ConstructorParameters<typeof BaseImporter>[0],
    images?: ConstructorParameters<typeof BaseImporter>[1],
    private readonly settings?: Pick<SettingsService, 'getSetting'>,
  ) {
    super(notes, images);
  }

  override import(options: RunOptions): Promise<ResultEnvelope<VaultImportResult>> {
    return this.runInTurn(async () => {
      try {
        // Done inside the turn, because the config belongs to the importer and not to one run.
        this.updateConfig(options.config);
        // The await matters: without it a rejected import would pass by the catch below, with no
        // event and no failure result.
        return await this.importVault(options);
      } catch (error) {
        const failure = { error: errorMessage(error) };
        this.emit('import-error', failure);
        return { success: false, ...failure };
      }
    });
  }

  /**
   * Without a Place, the category comes from the properties alone, and the title is not compared
   * with those of other files or existing notes.
   */
  override parseFile(fileContent: string, filePath: string): Promise<ParsedNote> {
    return this.parse(fileContent, filePath);
  }

  /** Stores a file and answers its path for the note's text; otherwise it records why not. */
  async processAttachment(file: string): Promise<string | undefined> {
    try {
      return (await storeFile(file, undefined, this.settings)).relativePath;
    } catch (error) {
      this.addWarning(path.basename(file), `附件未导入：${errorMessage(error)}`);
      return undefined;
    }
  }

  override getName(): string {
    return 'Obsidian Importer';
  }

  override getDescription(): string {
    return 'Import notes from Obsidian vaults with support for WikiLinks, Front-matter, and attachments';
  }

  override getSupportedExtensions(): readonly string[] {
    return ['.md', '.markdown'];
  }

  getConfig(): VaultImportConfig {
    // A shallow copy: the lists inside are still the importer's own.
    return { ...this.config };
  }

  updateConfig(config?: Partial<VaultImportConfig>): void {
    // Options that are left out keep the value of the run before. A key that is present but
    // undefined does overwrite it.
    this.config = { ...this.config, ...config };
  }

  private async importVault(options: RunOptions): Promise<ResultEnvelope<VaultImportResult>> {
    const { folderPath, importAttachments = true, createCategories = true } = options;
    // A path that does not exist makes stat reject, which import answers; this check is for one
    // that exists but is no folder.
    if (!(await stat(folderPath)).isDirectory()) return { success: false, error: '指定的路径不是文件夹' };
    const vaultPath = path.resolve(folderPath);
    const files = await this.scanFolder(vaultPath);
    this.stats.totalFiles = files.length;
    this.emit('import-started', { totalFiles: files.length, vaultPath: folderPath });

    // Links in a part of a vault can lead to files elsewhere in it.
    const wholeVault = findVault(vaultPath) ?? vaultPath;
    // Undefined when attachments are not wanted. Later steps then skip images, drawings and files,
    // and leave the text as the links made it.
    const images = importAttachments ? new VaultImages(wholeVault, this.config, this) : undefined;
    await images?.buildImageIndex();
    const toName = (title: string) => toNoteFileName(title, this);
    // Must be made before the first note is stored: it lists the existing notes once, in its
    // constructor, so those of this run do not count as taken titles.
    const titles = new FileTitles(vaultPath, files, toName, this.noteService.noteDAO);
    const texts = new FileTexts((file) => this.readFile(file));
    // Must end before any file is parsed, as getTitle asks which titles repeat. Texts read here
    // are kept up to a limit, and take below hands them out once.
    await titles.compareTexts((file) => texts.peek(file));
    const parsed = new ParsedFiles(async (file) => {
      const folder = createCategories ? extractCategory(file, vaultPath) : undefined;
      const note = await this.parse(await texts.take(file), file, { titles, folder });
      const drawing = findDrawingLink(note.content);
      return { ...note, drawing: drawing && (await images?.findDrawing(drawing, file)) };
    });
    const notes = new VaultNotes(
      wholeVault,
      files,
      (file) => parsed.getLinked(file),
      (link, notePath) => images?.has(link, notePath) === true,
    );
    const load = (filePath: string) => parsed.get(filePath);
    const read = async (note: ParsedNote, filePath: string) => {
      parsed.forgetText(filePath, note);
      // A drawing that becomes a board replaces the whole content, so links and files are not
      // handled for it. If there is no board, the note goes on as text.
      const board =
        note.drawing &&
        (await images?.importDrawing(note.drawing, {
          byFile: (name) => notes.findId(name, filePath),
          byTitle: (title) => notes.findTitled(toName(title)),
        }));
      if (board) return { ...note, note_type: 'whiteboard' as const, content: board };
      // If it is on, parse has already rewritten the links, and they are not linked a second time.
      const { convertWikiLinks: isLinked } = this.config;
      const text = await notes.showBoards(note.content, filePath);
      const linked = isLinked ? text : await notes.link(text, filePath);
      // Before the note is made: a later change would cost it the vault's times.
      return { ...note, content: images ? await this.importFiles(linked, filePath, images) : linked };
    };
    const describe = (filePath: string, data: NoteRecord) => {
      // Files of the same name in different folders share a key, and the one described last holds
      // it.
      this.linkMap.set(stemOf(filePath), data.id);
      return { filePath, noteId: data.id, success: true as const, data };
    };
    const results = await this.importEach(files, {
      load,
      read,
      describe,
      // Asked for in a callback, not beforehand, since a file counts as left out only after the
      // notes had their chance to use it.
      finish: () => this.nameLeftOut(images?.listLeftOut(vaultPath) ?? []),
      phase: 'importing',
    });
    return {
      success: true,
      data: { ...this.getStats(), results, linkMap: Object.fromEntries(this.linkMap) },
    };
  }

  private async importFiles(text: string, filePath: string, images: VaultImages): Promise<string> {
    const shown = await images.importNoteImages(text, filePath);
    const store = this.imageStorageService;
    // Works on the text that the image step returned. With no image storage, inline images stay in
    // the text.
    const stored = store ? await storeInlineImages(shown, store) : shown;
    return images.importNoteFiles(await writeTagsInHtml(stored), filePath);
  }

  private nameLeftOut(files: readonly string[]): void {
    if (files.length === 0) return;
    const names = files.slice(0, MAX_NAMED).join('、');
    // With 12 files, the message counts 12 but names ten, followed by 等; with exactly ten, all are
    // named without it.
    this.addWarning(
      `${files.length} 个文件未导入，没有笔记用到`,
      files.length > MAX_NAMED ? `${names} 等` : names,
    );
  }

  private async parse(fileContent: string, filePath: string, place: Place = {}): Promise<ParsedNote> {
    try {
      const { frontMatter, content } = parseFrontMatter(fileContent);
      // A missing category becomes an empty string, not the word "undefined", so that
      // chooseCategory can fall back to the folder.
      const category = this.chooseCategory(String(frontMatter?.category ?? ''), place.folder);
      const title = await this.chooseTitle(frontMatter, content, filePath, place.titles);
      const times = await extractTimes(frontMatter, filePath);
      // Only a file that the program exported passes its creation time on; keepApart takes an
      // existing note with the same time for the same note.
      const created = isOwnExport(frontMatter) ? toStoredTime(times.created_at) : null;
      // With properties, the text is built from the whole file. A byte order mark is cut off
      // first, as it would stand before them.
      const text = frontMatter
        ? keepProperties(fileContent.replace(/^\ufeff/, ''), frontMatter, { title, category })
        : content;
      const hasLinks = this.config.convertWikiLinks && text.includes('[[');
      // keepApart gets the text before its links are rewritten. If another note is called "Plan",
      // the file Work/Plan.md becomes "Work/Plan". An empty title is kept, since ?? replaces only
      // a missing one.
      return {
        sync_id: randomUUID(),
        title: place.titles?.keepApart(title, filePath, { created, text }) ?? title,
        content: hasLinks ? await changeOutsideCode(text, convertWikiLinks) : text,
        tags: await extractTags(frontMatter, content),
        category,
        note_type: 'markdown',
        meta: {
          source: 'obsidian',
          originalPath: filePath,
          frontMatter: this.config.preserveFrontMatter ? frontMatter : null,
        },
        ...times,
      };
    } catch (error) {
      this.addError(`解析文件失败: ${filePath}`, errorMessage(error));
      // Thrown again after it is recorded, so the caller never gets half a note.
      throw error;
    }
  }

  private async chooseTitle(
    frontMatter: FrontMatter | null,
    text: string,
    filePath: string,
    titles?: FileTitles,
  ): Promise<string> {
    // Comes first, or the heading or file name would give a title to a note that had none.
    if (isUntitledExport(frontMatter, filePath)) return '';
    if (titles) return titles.getTitle(filePath, frontMatter, text);
    return readTitle(frontMatter?.title) || (await findTitle(text)) || nameOf(filePath);
  }

  /** A folder can have lost signs of the category that it was made for. */
  private chooseCategory(written: string, folder = 'default'): string {
    // The written category counts if the file lies in no category folder, or in the one whose name
    // it gives once sanitized. "Work" in folder "Home" gives "Home"; "Work" without a folder gives
    // "Work"; nothing written and no folder gives "default".
    const isFolder = folder === 'default' || folder === this.sanitizeFileName(written);
    return (isFolder && written) || folder;
  }
}
