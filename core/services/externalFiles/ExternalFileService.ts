import path from 'node:path';
import { expectText } from '../../../common/decodeText';
import { errorMessage } from '../../../common/errorMessage';
import type {
  ExternalConflict,
  ExternalDocument,
  ExternalDraft,
  ExternalFile,
  ExternalFileFormat,
  ExternalFileWritten,
  ExternalPreview,
  ExternalScene,
  ExternalTextWritten,
  ExternalWriteOptions,
  StoredExternalDraft,
} from '../../../common/types/files/externalFile';
import { type ConvertDocument, convertDocumentIsolated } from '../documents';
import { ExternalFileDraftStore } from './ExternalFileDraftStore';
import { findFileType, getFormat } from './fileTypes';
import { parseFrontMatter } from './frontMatter';
import { type DeliverFile, HandedOverFiles } from './HandedOverFiles';
import { inlineLocalImages } from './localImages';
import { type EditableFile, readDocument, readEditableFile } from './readFile';
import { saveText, saveWhiteboard } from './saveFile';
import { toLineFeeds } from './textEncoding';

export {
  extractFilesFromArgv,
  FILE_TYPES,
  getEnabledExtensions,
  getEnabledFileTypes,
  getFormat,
  isSupportedFile,
  LEGACY_KNOWN_TYPES,
  setEnabledFileTypes,
} from './fileTypes';

/** Files that lie outside the program: shown in windows of their own, and edited in place. */
export class ExternalFileService {
  private readonly files = new HandedOverFiles();
  private readonly drafts: ExternalFileDraftStore;

  constructor(
    draftDirectory?: string,
    private readonly convertDocument: ConvertDocument = convertDocumentIsolated,
  ) {
    this.drafts = new ExternalFileDraftStore(draftDirectory);
  }

  /** Sets what opens a file's window. */
  attach(deliver: DeliverFile): void {
    this.files.attach(deliver);
  }

  /** Lets pages read and write a file. Answers its absolute path, or null for one that can't be opened. */
  allow(filePath: string): string | null {
    return this.files.allow(filePath);
  }

  /** Opens a window for a file, once there can be windows. */
  open(filePath: string): boolean {
    return this.files.open(filePath);
  }

  /** Now there can be windows: opens those that wait. */
  setReady(): void {
    this.files.setReady();
  }

  isAllowed(filePath: string): boolean {
    return this.files.isAllowed(filePath);
  }

  resolveAllowed(filePath: string): string {
    return this.files.resolve(filePath);
  }

  /** Documents take their time; everything else is there at once. */
  read(filePath: string): ExternalFile | Promise<ExternalDocument> {
    const file = this.resolveAllowed(filePath);
    if (getFormat(file) === 'document') return this.readDocument(file);
    const opened = { ...this.readFile(file), ...this.findDraft(file) };
    // A power cut can leave nothing but zeros of a text, while its draft still has the words.
    if (!opened.draft && 'raw' in opened) expectText(Buffer.from(opened.raw));
    return opened;
  }

  readFile(filePath: string): EditableFile {
    return readEditableFile(this.resolveAllowed(filePath));
  }

  async readDocument(filePath: string): Promise<ExternalDocument> {
    return readDocument(this.resolveAllowed(filePath), this.convertDocument);
  }

  /** The preview of text that is being edited. */
  render(filePath: string, text = ''): ExternalPreview {
    const file = this.resolveAllowed(filePath);
    const lines = toLineFeeds(text);
    if (formatOfOpenFile(file) !== 'markdown') return { content: lines, missingImages: 0 };
    return inlineLocalImages(parseFrontMatter(lines).body, path.dirname(file));
  }

  write(
    filePath: string,
    text = '',
    options: ExternalWriteOptions = {},
  ): ExternalTextWritten | ExternalConflict {
    const file = this.resolveAllowed(filePath);
    const format = formatOfOpenFile(file);
    if (format !== 'markdown' && format !== 'text') throw new Error('不支持的文件格式');
    return saveText(file, text, options);
  }

  writeWhiteboard(
    filePath: string,
    scene: ExternalScene,
    options: ExternalWriteOptions = {},
  ): ExternalFileWritten | ExternalConflict {
    const file = this.resolveAllowed(filePath);
    if (formatOfOpenFile(file) !== 'whiteboard') throw new Error('不是白板文件');
    return saveWhiteboard(file, scene, options);
  }

  /** Keeps unsaved edits for the case that the program ends without saving them. */
  stageDraft(filePath: string, draft: ExternalDraft): { readonly token: string } {
    const file = this.resolveAllowed(filePath);
    if (draft.format !== formatOfOpenFile(file)) throw new Error('草稿与文件类型不匹配');
    return this.drafts.stage(file, draft);
  }

  clearDraft(filePath: string, token: string): void {
    this.drafts.clear(this.resolveAllowed(filePath), token);
  }

  /** A damaged draft is set aside, and never keeps its file from opening. */
  private findDraft(file: string): {
    readonly draft: StoredExternalDraft | null;
    readonly draftError?: string;
  } {
    try {
      return { draft: this.drafts.read(file) };
    } catch (error) {
      console.warn('读取恢复草稿失败:', errorMessage(error));
      return { draft: null, draftError: this.quarantineDraft(file) };
    }
  }

  private quarantineDraft(file: string): string {
    try {
      return `恢复草稿已损坏，已另存为 ${this.drafts.quarantine(file)}`;
    } catch (error) {
      return `恢复草稿已损坏，且无法另存：${errorMessage(error)}`;
    }
  }
}

/** Who switches a type off while such a file is open can still save what stands in its window. */
function formatOfOpenFile(file: string): ExternalFileFormat | undefined {
  return findFileType(file)?.format;
}
