/*
 * Turns notes into the files of a vault and makes their links and attachments point at those
 * files. First a path is claimed for every note, and the link table is built from these paths;
 * only then can a note's text be rewritten and written out. Text notes pass through a chain of
 * rewriting steps, while a drawing becomes a file among the attachments plus a note that points to
 * it. The remembered paths tie both phases together, so a note lands exactly where the others link
 * to.
 */
import path from 'node:path';
import { errorMessage } from '../../../../../common/errorMessage';
import type { ExportedNote, VaultExportConfig } from '../../../../../common/types/files/obsidian';
import type { NoteRecord } from '../../../../../common/types/notes/note';
import { extensionOf, stemOf } from '../../../../utils/files/filePaths';
import { toDestination } from '../../../htmlToMarkdown/destination';
import { IMAGE_EXTENSIONS } from '../../../images/imageTypes';
import type { BaseProcessor } from '../../BaseProcessor';
import { changeOutsideCode, toOtherPrograms } from '../../outsideCode';
import { toMarkdownLink } from '../../wikiLinks';
import { isDrawn, toDrawingFile, toPointerNote } from './drawing';
import { exists, FreeNames } from './FreeNames';
import { generateFrontMatter, withFrontMatter } from './frontMatter';
import { convertToWikiLinks } from './links';
import { NoteLinks } from './NoteLinks';
import { toNoteFileName, toShortName, unhide } from './noteFileName';
import { nameUntitled } from './untitledNote';
import { VaultAttachments } from './VaultAttachments';

/** A picture is shown that large, and a second bar would end the name. */
const MEANS_SIZE = /^\d+(?:x\d+)?$|\|/;

/** Writes the files of one export. It never writes over one that is there. */
export class VaultWriter {
  readonly attachmentsPath: string;
  /** As links name it. */
  private readonly attachmentFolder: string;
  private readonly attachments: VaultAttachments;
  /**
   * Shared by notes and drawings, so two boards titled "Map" get "Map.excalidraw" and
   * "Map-1.excalidraw".
   */
  private readonly names = new FreeNames();
  /** By the note's id. */
  private readonly notePaths = new Map<number, string>();
  /**
   * Knows no notes until they are placed; links rewritten before that would stay as they are.
   */
  private links = new NoteLinks([]);

  constructor(
    private readonly exportPath: string,
    private readonly config: VaultExportConfig,
    private readonly exporter: BaseProcessor,
  ) {
    const steps = config.attachmentFolder.split(/[\\/]/).map((step) => exporter.sanitizeFileName(step));
    // Empty steps, "." and ".." are dropped, so the setting can't lead up out of the vault:
    // "media/../img" gives "media/img". If nothing is left, the default name serves.
    this.attachmentFolder = steps.filter(isFolderName).join('/') || 'attachments';
    this.attachmentsPath = path.join(exportPath, this.attachmentFolder);
    this.attachments = new VaultAttachments(this.attachmentsPath, exporter);
  }

  /** Before the first note is written: the notes name each other's files. */
  async placeNotes(notes: readonly NoteRecord[]): Promise<void> {
    // One at a time: a claim looks at the disk before it records its name, so two running together
    // could get the same path. The order also decides who keeps the plain name.
    for (const note of notes) await this.getNotePath(note);
    const placed = notes.map((note) => {
      const file = path.relative(this.exportPath, this.notePaths.get(note.id) ?? '');
      // "Work/Plan.md" becomes "Work/Plan", with forward slashes on every platform, as links need
      // it.
      const place = file.replaceAll(path.sep, '/').replace(/\.md$/, '');
      return { ...note, place, isBoard: this.isDrawing(note) && isDrawn(note.content) };
    });
    this.links = new NoteLinks(placed);
  }

  async exportNote(note: NoteRecord): Promise<ExportedNote> {
    const { exportImages, useWikiLinks } = this.config;
    if (this.isDrawing(note)) return this.exportWhiteboardNote(note);

    let content = await toOtherPrograms(note.content ?? '');
    if (exportImages) {
      const filePath = await this.getNotePath(note);
      content = await this.attachments.processCovers(content, (name) => `${this.attachmentFolder}/${name}`);
      content = await this.attachments.processImages(content, (name, alt, bar, title) =>
        this.linkTo(filePath, name, alt, bar, title),
      );
    }
    if (useWikiLinks && content.includes(']('))
      content = await changeOutsideCode(content, convertToWikiLinks);
    // Comes after the conversion above, so that links which have just taken the wiki form get
    // their file names too.
    if (content.includes('[['))
      content = await changeOutsideCode(content, (text) => this.links.toFiles(text));
    // Last, because these links come out naming files already. If "3/5" lies in "3-5.md" and a
    // note titled "3-5" in "3-5-1.md", the title step would send a finished link to "3-5" on to
    // the wrong note.
    if (content.includes('app://')) content = await this.nameFiles(content, await this.getNotePath(note));
    return {
      noteId: note.id,
      title: note.title,
      filePath: await this.writeNote(note, content),
      success: true,
    };
  }

  /** A vault that has settings keeps them. */
  async createObsidianConfig(): Promise<void> {
    const folder = path.join(this.exportPath, '.obsidian');
    if (await exists(folder)) return;
    const settings = {
      vaultName: 'Zezar Export',
      theme: 'moonstone',
      attachmentFolderPath: this.attachmentFolder,
    };
    // The notes don't depend on these settings, so a failure here leaves a warning and doesn't
    // fail the export.
    try {
      await this.exporter.writeFile(path.join(folder, 'config.json'), JSON.stringify(settings, null, 2));
    } catch (error) {
      this.exporter.addWarning('创建 Obsidian 配置', errorMessage(error));
    }
  }

  private nameFiles(content: string, notePath: string): Promise<string> {
    const link = (place: string, label: string) =>
      toMarkdownLink(label, this.toTarget(notePath, path.join(this.exportPath, `${place}.md`)));
    // Without a writer the link table makes wiki links; with one, it makes Markdown links relative
    // to this note.
    return changeOutsideCode(content, (text) =>
      this.links.idsToFiles(text, this.config.useWikiLinks ? undefined : link),
    );
  }

  private isDrawing({ note_type }: NoteRecord): boolean {
    // With whiteboards switched off, such a note takes the way of a text note.
    return note_type === 'whiteboard' && this.config.exportWhiteboards;
  }

  private async exportWhiteboardNote(note: NoteRecord): Promise<ExportedNote> {
    const { id: noteId, title } = note;
    try {
      const drawing = await toDrawingFile(note.content, (element) => this.links.nameFile(element));
      // Nothing has been written for this note yet, so skipping it leaves neither a drawing nor a
      // pointer behind.
      if (!drawing) {
        this.exporter.addWarning(`画布笔记为空: ${title}`, '跳过导出');
        return { noteId, title, success: false, skipped: true };
      }
      const stem = toNoteFileName(title, this.exporter) || `whiteboard-${noteId}`;
      const excalidrawPath = await this.names.claim(this.attachmentsPath, stem, '.excalidraw');
      await this.exporter.writeFile(excalidrawPath, drawing);
      // The pointer must use the claimed name, which can carry a number that the title lacks.
      const name = path.basename(excalidrawPath);
      const filePath = await this.writeNote(
        note,
        toPointerNote(title, this.linkTo(await this.getNotePath(note), name, name)),
      );
      return { noteId, title, filePath, excalidrawPath, success: true };
    } catch (error) {
      this.exporter.addError(`导出画布笔记失败: ${title}`, errorMessage(error));
      // Thrown on so that the caller counts the note as failed.
      throw error;
    }
  }

  private async writeNote(note: NoteRecord, content: string): Promise<string> {
    const filePath = await this.getNotePath(note);
    // True for "Plan" in "Plan.md", but not in "Plan-1.md", nor for "3/5" in "3-5.md": there the
    // file name alone doesn't give the title.
    const isTitleKnown = stemOf(filePath) === note.title;
    const text = this.config.useFrontMatter
      ? withFrontMatter(generateFrontMatter(note), content, isTitleKnown)
      : content;
    await this.exporter.writeFile(filePath, text);
    return filePath;
  }

  private async getNotePath(note: NoteRecord): Promise<string> {
    // A second claim for the same note would yield another, numbered path, so the first answer is
    // kept and every later call gets it.
    const notePath = this.notePaths.get(note.id) ?? (await this.claimNotePath(note));
    this.notePaths.set(note.id, notePath);
    return notePath;
  }

  private claimNotePath({ id, title, category }: NoteRecord): Promise<string> {
    const name = toShortName(this.exporter.sanitizeFileName(category ?? ''));
    // Notes without a usable category, or with the category "default", go to the top of the vault.
    const hasFolder = this.config.useCategories && name !== 'default' && isFolderName(name);
    const folder = hasFolder ? path.join(this.exportPath, unhide(name)) : this.exportPath;
    return this.names.claim(folder, toNoteFileName(title, this.exporter) || nameUntitled(id), '.md');
  }

  /** `bar` comes before the text of a wiki link, which has no place for a title or brackets. */
  private linkTo(notePath: string, attachment: string, text: string, bar = '', title = ''): string {
    // A wiki link can't hold these, so such a reference takes the Markdown form even when wiki
    // links are on.
    if (!this.config.useWikiLinks || title || /[[\]]/.test(text)) {
      return toMarkdownLink(
        text,
        this.toTarget(notePath, path.join(this.attachmentsPath, attachment)),
        title,
      );
    }
    const isPicture = IMAGE_EXTENSIONS.includes(extensionOf(attachment));
    // The text is left out where it would add nothing or be misread. With the bar "|", "cat.png"
    // and "My cat" give [[cat.png|My cat]], while "cat", "300" and "300x200" all give [[cat.png]].
    const isName = bar && text && !MEANS_SIZE.test(text) && !(isPicture && text === stemOf(attachment));
    // Other files of the vault, and notes, can have the name of a document.
    const target = isPicture || !bar ? attachment : `${this.attachmentFolder}/${attachment}`;
    return `[[${target}${isName ? bar + text : ''}]]`;
  }

  private toTarget(notePath: string, file: string): string {
    // Relative to the folder of the note, not to the vault: from "Work/Plan.md", the file
    // "attachments/cat.png" is "../attachments/cat.png".
    return toDestination(path.relative(path.dirname(notePath), file).replaceAll(path.sep, '/'));
  }
}

function isFolderName(name: string): boolean {
  // An empty name and "." would mean the folder itself, and ".." the one above it.
  return !['', '.', '..'].includes(name);
}
