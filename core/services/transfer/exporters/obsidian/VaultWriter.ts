import path from 'node:path';
import { errorMessage } from '../../../../../common/errorMessage';
import type { ExportedNote, VaultExportConfig } from '../../../../../common/types/files/obsidian';
import type { NoteRecord } from '../../../../../common/types/notes/note';
import { extensionOf, stemOf } from '../../../../utils/files/filePaths';
import { IMAGE_EXTENSIONS } from '../../../images/imageTypes';
import type { BaseProcessor } from '../../BaseProcessor';
import { changeOutsideCode, withHtmlTables } from '../../outsideCode';
import { toMarkdownLink } from '../../wikiLinks';
import { toDrawingFile, toPointerNote } from './drawing';
import { exists, FreeNames } from './FreeNames';
import { generateFrontMatter, withFrontMatter } from './frontMatter';
import { convertToWikiLinks } from './links';
import { NoteLinks } from './NoteLinks';
import { nameUntitled } from './untitledNote';
import { VaultAttachments } from './VaultAttachments';

const MAX_NAME_BYTES = 200;
/** A picture is shown that large, and a second bar would end the name. */
const MEANS_SIZE = /^\d+(?:x\d+)?$|\|/;

/** Writes the files of one export. It never writes over one that is there. */
export class VaultWriter {
  readonly attachmentsPath: string;
  /** As links name it. */
  private readonly attachmentFolder: string;
  private readonly attachments: VaultAttachments;
  private readonly names = new FreeNames();
  /** By the note's id. */
  private readonly notePaths = new Map<number, string>();
  private links = new NoteLinks([]);

  constructor(
    private readonly exportPath: string,
    private readonly config: VaultExportConfig,
    private readonly exporter: BaseProcessor,
  ) {
    const steps = config.attachmentFolder.split(/[\\/]/).map((step) => exporter.sanitizeFileName(step));
    this.attachmentFolder = steps.filter(isFolderName).join('/') || 'attachments';
    this.attachmentsPath = path.join(exportPath, this.attachmentFolder);
    this.attachments = new VaultAttachments(this.attachmentsPath, exporter);
  }

  /** Before the first note is written: the notes name each other's files. */
  async placeNotes(notes: readonly NoteRecord[]): Promise<void> {
    for (const note of notes) this.notePaths.set(note.id, await this.getNoteExportPath(note));
    const placed = notes.map(({ id, title, updated_at }) => {
      const file = path.relative(this.exportPath, this.notePaths.get(id) ?? '');
      return { title, updated_at, place: file.replaceAll(path.sep, '/').replace(/\.md$/, '') };
    });
    this.links = new NoteLinks(placed);
  }

  async exportNote(note: NoteRecord): Promise<ExportedNote> {
    const { exportWhiteboards, exportImages, useWikiLinks } = this.config;
    if (note.note_type === 'whiteboard' && exportWhiteboards) return this.exportWhiteboardNote(note);

    let content = await withHtmlTables(note.content ?? '');
    if (exportImages) {
      content = await this.attachments.processImages(content, (name, alt, bar, title) =>
        this.linkTo(name, alt, bar, title),
      );
    }
    if (useWikiLinks && content.includes(']('))
      content = await changeOutsideCode(content, convertToWikiLinks);
    if (content.includes('[['))
      content = await changeOutsideCode(content, (text) => this.links.toFiles(text));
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
    try {
      await this.exporter.writeFile(path.join(folder, 'config.json'), JSON.stringify(settings, null, 2));
    } catch (error) {
      this.exporter.addWarning('创建 Obsidian 配置', errorMessage(error));
    }
  }

  private async exportWhiteboardNote(note: NoteRecord): Promise<ExportedNote> {
    const { id: noteId, title } = note;
    try {
      const drawing = await toDrawingFile(note.content);
      if (!drawing) {
        this.exporter.addWarning(`画布笔记为空: ${title}`, '跳过导出');
        return { noteId, title, success: false, skipped: true };
      }
      const stem = this.toStem(title) || `whiteboard-${noteId}`;
      const excalidrawPath = await this.names.claim(this.attachmentsPath, stem, '.excalidraw');
      await this.exporter.writeFile(excalidrawPath, drawing);
      const name = path.basename(excalidrawPath);
      const filePath = await this.writeNote(note, toPointerNote(title, this.linkTo(name, name)));
      return { noteId, title, filePath, excalidrawPath, success: true };
    } catch (error) {
      this.exporter.addError(`导出画布笔记失败: ${title}`, errorMessage(error));
      throw error;
    }
  }

  private async writeNote(note: NoteRecord, content: string): Promise<string> {
    const filePath = this.notePaths.get(note.id) ?? (await this.getNoteExportPath(note));
    const text = this.config.useFrontMatter ? withFrontMatter(generateFrontMatter(note), content) : content;
    await this.exporter.writeFile(filePath, text);
    return filePath;
  }

  private getNoteExportPath({ id, title, category }: NoteRecord): Promise<string> {
    const name = toShortName(this.exporter.sanitizeFileName(category ?? ''));
    const hasFolder = this.config.useCategories && name !== 'default' && isFolderName(name);
    const folder = hasFolder ? path.join(this.exportPath, unhide(name)) : this.exportPath;
    return this.names.claim(folder, this.toStem(title) || nameUntitled(id), '.md');
  }

  private toStem(title: string | null): string {
    // Nothing else that a file could be called is a sign of its own in links.
    const linkable = (title ?? '').replace(/[#^[\]]/g, '-');
    return unhide(toShortName(this.exporter.sanitizeFileName(linkable)));
  }

  /** `bar` comes before a name that says more than the file's own. A wiki link has no place for a title. */
  private linkTo(attachment: string, text: string, bar = '', title = ''): string {
    if (!this.config.useWikiLinks || title)
      return toMarkdownLink(text, `${this.attachmentFolder}/${attachment}`, title);
    const isPicture = IMAGE_EXTENSIONS.includes(extensionOf(attachment));
    const isName =
      bar && text && text !== (isPicture ? stemOf(attachment) : attachment) && !MEANS_SIZE.test(text);
    return `[[${attachment}${isName ? bar + text : ''}]]`;
  }
}

function isFolderName(name: string): boolean {
  return !['', '.', '..'].includes(name);
}

/** Under its own name a note such as ".NET" would be hidden in the vault, and no import would find it. */
function unhide(name: string): string {
  return name.replace(/^\./, '-');
}

/** File systems allow 255 bytes, and a number and an extension follow. */
function toShortName(name: string): string {
  const bytes = Buffer.from(name);
  if (bytes.length <= MAX_NAME_BYTES) return name;
  return bytes
    .subarray(0, MAX_NAME_BYTES)
    .toString()
    .replace(/\ufffd$/, '')
    .trim();
}
