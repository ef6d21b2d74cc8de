import { realpath } from 'node:fs/promises';
import path from 'node:path';
import { errorMessage } from '../../../../../common/errorMessage';
import type { VaultImportConfig } from '../../../../../common/types/files/obsidian';
import { extensionOf, isFile, isOnAnotherComputer } from '../../../../utils/files/filePaths';
import { isInside } from '../../../../utils/files/isInside';
import { leadsOut } from '../../../../utils/files/leadsOut';
import { realPathInside } from '../../../../utils/files/realPathInside';
import { parseWhiteboard } from '../../../externalFiles/whiteboardFile';
import { ImageStorageService } from '../../../images/ImageStorageService';
import { findShownFile } from '../../findShownFile';
import { changeOutsideCode, findOutsideCode } from '../../outsideCode';
import { readTextFile } from '../../readTextFile';
import { toMarkdownLink } from '../../wikiLinks';
import type { BaseImporter } from '../BaseImporter';
import { listFiles } from '../listFiles';
import { changeFileReferences } from './fileReferences';
import { inlineReferences } from './inlineReferences';
import { NOTE_EXTENSION } from './linkByTitle';
import { extractImageReferences, replaceImageReferences } from './references';
import { replaceTags } from './replaceTags';

interface Store extends Pick<BaseImporter, 'processImage' | 'addWarning'> {
  /** Stores a file that is no picture, or one behind a link. Without this, such files are left alone. */
  readonly processAttachment?: (file: string) => Promise<string | undefined>;
}

/** The pictures and other files of one vault during one import. Each is stored once, however many notes show it. */
export class VaultImages {
  /** By the file's name in lower case: vaults name a picture without saying where it lies. */
  private readonly imageIndex = new Map<string, string>();
  private readonly importedImages = new Map<string, string>();
  private readonly importedFiles = new Map<string, string | undefined>();
  private allFiles: readonly string[] = [];

  constructor(
    private readonly vaultPath: string,
    private readonly config: Pick<VaultImportConfig, 'attachmentFolders' | 'imageExtensions'>,
    private readonly importer: Store,
  ) {}

  async buildImageIndex(): Promise<void> {
    const files = await listFiles(this.vaultPath, { skipUnreadable: true });
    this.allFiles = files.filter((file) => !NOTE_EXTENSION.test(file));
    for (const file of this.allFiles) {
      const name = path.basename(file).toLowerCase();
      if (!this.imageIndex.has(name)) this.imageIndex.set(name, file);
    }
  }

  /** Those that no note names. */
  listLeftOut(): string[] {
    const isStored = (file: string) => this.importedImages.has(file) || this.importedFiles.has(file);
    return this.allFiles.filter((file) => !isStored(file)).map((file) => path.relative(this.vaultPath, file));
  }

  /** Answers the content of a whiteboard from the drawing that the link names. */
  async importDrawing(link: string, notePath: string): Promise<string | undefined> {
    const places: string[] = [];
    changeFileReferences(link, ({ place }) => void places.push(place));
    const source = places[0] && (await this.findInVault(places[0], notePath));
    if (!source) return undefined;
    try {
      const { elements, appState, files } = parseWhiteboard(await readTextFile(source));
      const fileMap = await new ImageStorageService().saveWhiteboardImages(files);
      this.importedFiles.set(source, undefined);
      return JSON.stringify({ type: 'excalidraw', version: 2, source: 'Zezar', elements, appState, fileMap });
    } catch (error) {
      this.importer.addWarning(path.basename(source), `画布未导入：${errorMessage(error)}`);
      return undefined;
    }
  }

  /** Answers the text with the stored copies in place of the recordings, documents and other files of the vault. */
  async importNoteFiles(text: string, notePath: string): Promise<string> {
    const wanted = new Map<string, boolean>();
    const collect = (visible: string) =>
      changeFileReferences(visible, ({ place, isShown }) => {
        const isPicture = isShown && this.config.imageExtensions.includes(extensionOf(place));
        if (!isPicture) wanted.set(place, isShown || wanted.get(place) === true);
        return undefined;
      });
    collect(text);
    if (wanted.size === 0) return text; // Telling code from text takes a while.
    wanted.clear();
    await changeOutsideCode(text, collect);
    const stored = new Map<string, string>();
    for (const [place, isShown] of wanted) {
      const target = await this.storeFile(place, notePath, isShown);
      if (target) stored.set(place, target);
    }
    if (stored.size === 0) return text;
    return changeOutsideCode(text, (visible) =>
      changeFileReferences(visible, ({ place }) => stored.get(place)),
    );
  }

  /** Answers the text with the stored copies in place of the vault's pictures. */
  async importNoteImages(written: string, notePath: string): Promise<string> {
    const text = await inlineReferences(await replaceTags(written));
    if (!text.includes('![')) return text;
    const references = await findOutsideCode(text, (visible) =>
      extractImageReferences(visible, this.config.imageExtensions),
    );
    const replacements = new Map<string, string>();
    for (const { original, path: imagePath, alt, title } of references) {
      const stored = await this.store(imagePath, notePath);
      if (stored) replacements.set(original, `!${toMarkdownLink(alt, stored, title)}`);
    }
    if (replacements.size === 0) return text;
    return changeOutsideCode(text, (visible) => replaceImageReferences(visible, replacements));
  }

  async resolveImagePath(imagePath: string, notePath: string): Promise<string | undefined> {
    if (isOnAnotherComputer(imagePath) || /^https?:\/\//.test(imagePath)) return undefined;
    if (path.isAbsolute(imagePath)) return imagePath;
    const name = path.basename(imagePath);
    const candidates = [
      path.join(path.dirname(notePath), imagePath),
      ...this.config.attachmentFolders.map((folder) => path.join(this.vaultPath, folder, name)),
      path.join(this.vaultPath, imagePath),
    ];
    for (const candidate of candidates) {
      if (this.importedImages.has(candidate) || (await isFile(candidate))) return candidate;
    }
    return this.imageIndex.get(name.toLowerCase());
  }

  private async store(imagePath: string, notePath: string): Promise<string | undefined> {
    const source = await this.resolveImagePath(imagePath, notePath);
    if (!source && (await isStoredPicture(imagePath))) return undefined;
    const problem = source ? await this.findFalseLink(source) : '找不到图片';
    if (!source || problem) {
      this.importer.addWarning(imagePath, `${problem}（${path.basename(notePath)}）`);
      return undefined;
    }
    const stored =
      this.importedImages.get(source) ?? (await this.importer.processImage(source, this.vaultPath));
    if (stored) this.importedImages.set(source, stored);
    return stored;
  }

  private async storeFile(place: string, notePath: string, isShown: boolean): Promise<string | undefined> {
    const source = await this.findInVault(place, notePath);
    if (!source) {
      const isMissed = isShown && !(await findShownFile(place));
      if (isMissed) this.importer.addWarning(place, `找不到附件（${path.basename(notePath)}）`);
      return undefined;
    }
    if (!this.importedFiles.has(source)) {
      this.importedFiles.set(source, await this.importer.processAttachment?.(source));
    }
    return this.importedFiles.get(source);
  }

  private async findInVault(place: string, notePath: string): Promise<string | undefined> {
    const found = await this.resolveImagePath(place, notePath);
    if (!found || !isInside(this.vaultPath, found)) return undefined;
    return (await realPathInside(this.vaultPath, found)) && found;
  }

  /** A link of the vault could have any file of this computer stored, and then synchronised. */
  private async findFalseLink(source: string): Promise<string | undefined> {
    if (this.importedImages.has(source)) return undefined;
    const real = await realpath(source).catch(() => undefined);
    if (real === undefined) return undefined; // The store tells of a file that is missing.
    if (await leadsOut(this.vaultPath, source)) return '链接指向 Vault 之外的文件，未导入';
    return this.config.imageExtensions.includes(extensionOf(real)) ? undefined : '链接指向的不是图片';
  }
}

/** An export without pictures leaves those that the program has stored under their own names. */
async function isStoredPicture(imagePath: string): Promise<boolean> {
  return /^images\//i.test(imagePath) && (await findShownFile(imagePath)) !== undefined;
}
