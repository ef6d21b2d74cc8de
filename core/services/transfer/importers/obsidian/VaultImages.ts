/*
 * Finds the files that the notes of a vault show or link to, has the importer store them, and
 * writes the stored targets into the notes. buildImageIndex has to run first: until then the index
 * is empty, and a file is found only at the exact places tried. importNoteImages takes covers and
 * pictures, importNoteFiles the other files; both gather references, store them one after another
 * and then put the stored targets in. Both get their paths from resolveImagePath. The two maps are
 * kept from note to note, and listLeftOut reads them to tell what was not used.
 */
import { realpath } from 'node:fs/promises';
import path from 'node:path';
import { errorMessage } from '../../../../../common/errorMessage';
import type { VaultImportConfig } from '../../../../../common/types/files/obsidian';
import { extensionOf, isFile, isOnAnotherComputer } from '../../../../utils/files/filePaths';
import { isInside } from '../../../../utils/files/isInside';
import { leadsOut } from '../../../../utils/files/leadsOut';
import { realPathInside } from '../../../../utils/files/realPathInside';
import { readPlace } from '../../../externalFiles/localImages';
import { parseWhiteboard } from '../../../externalFiles/whiteboardFile';
import { ImageStorageService } from '../../../images/ImageStorageService';
import { findShownFile } from '../../findShownFile';
import { changeCovers } from '../../frontMatterBlock';
import { changeOutsideCode, findOutsideCode } from '../../outsideCode';
import { readHtmlBlocks } from '../../readHtmlBlocks';
import { readTextFile } from '../../readTextFile';
import { toMarkdownLink } from '../../wikiLinks';
import type { BaseImporter } from '../BaseImporter';
import { listFiles } from '../listFiles';
import { leadToNotes } from './drawnLinks';
import { changeFileReferences } from './fileReferences';
import { inlineReferences } from './inlineReferences';
import { NOTE_EXTENSION } from './linkByTitle';
import { extractImageReferences, type FileLink, replaceImageReferences } from './references';
import { replaceTags } from './replaceTags';
import { VaultFiles } from './VaultFiles';

interface Store extends Pick<BaseImporter, 'processImage' | 'addWarning'> {
  /** Stores a file that is no picture, or one behind a link. Without this, such files are left alone. */
  readonly processAttachment?: (file: string) => Promise<string | undefined>;
}

/** The pictures and other files of one vault during one import. Each is stored once, however many notes show it. */
export class VaultImages {
  /**
   * By the path in the vault, and with successes only: a picture that failed is tried again for
   * the next reference to it, and stays among those left out.
   */
  private readonly importedImages = new Map<string, string>();
  /**
   * An undefined value is an entry too: the file had its turn but has no stored copy, so it is not
   * tried again and does not count as left out. Whiteboards are entered this way.
   */
  private readonly importedFiles = new Map<string, string | undefined>();
  private allFiles: readonly string[] = [];
  private files: VaultFiles;

  constructor(
    private readonly vaultPath: string,
    private readonly config: Pick<VaultImportConfig, 'attachmentFolders' | 'imageExtensions'>,
    private readonly importer: Store,
  ) {
    this.files = new VaultFiles(vaultPath, []);
  }

  async buildImageIndex(): Promise<void> {
    const files = await listFiles(this.vaultPath, { skipUnreadable: true });
    this.allFiles = files.filter((file) => !NOTE_EXTENSION.test(file));
    this.files = new VaultFiles(this.vaultPath, this.allFiles);
  }

  has(link: FileLink, notePath: string): boolean {
    return this.files.find(link, notePath) !== undefined;
  }

  /** Those of a folder that no note names. */
  listLeftOut(folder: string): string[] {
    const isLeftOut = (file: string) =>
      isInside(folder, file) && !this.importedImages.has(file) && !this.importedFiles.has(file);
    return this.allFiles.filter(isLeftOut).map((file) => path.relative(folder, file));
  }

  /** Answers the file of the drawing that the link names. */
  async findDrawing(link: string, notePath: string): Promise<string | undefined> {
    const drawings: FileLink[] = [];
    // The callback answers undefined, so nothing is replaced and the links are only gathered. Wiki
    // links come before Markdown ones, whatever their order in the text.
    changeFileReferences(link, (drawing) => void drawings.push(drawing));
    return drawings[0] && this.findInVault(drawings[0], notePath);
  }

  /** Answers the content of a whiteboard. */
  async importDrawing(source: string, notes: Parameters<typeof leadToNotes>[1]): Promise<string | undefined> {
    try {
      const { appState, files, ...scene } = parseWhiteboard(await readTextFile(source));
      const elements = await leadToNotes(scene.elements, notes);
      const fileMap = await new ImageStorageService().saveWhiteboardImages(files);
      // Entered only once its pictures are saved, so a whiteboard that failed before stays among
      // those left out.
      this.importedFiles.set(source, undefined);
      return JSON.stringify({ type: 'excalidraw', version: 2, source: 'Zezar', elements, appState, fileMap });
    } catch (error) {
      this.importer.addWarning(path.basename(source), `画布未导入：${errorMessage(error)}`);
      return undefined;
    }
  }

  /** Answers the text with the stored copies in place of the recordings, documents and other files of the vault. */
  async importNoteFiles(text: string, notePath: string): Promise<string> {
    const wanted = new Map<string, FileLink & { readonly isShown: boolean }>();
    const collect = (visible: string) =>
      changeFileReferences(visible, (link) => {
        const isPicture = link.isShown && this.config.imageExtensions.includes(extensionOf(link.place));
        // The key leaves out whether a link shows its file. With [[a.pdf]] and ![[a.pdf]] in one
        // note, either order ends with isShown true, so a missing file is still warned of.
        const isShown = link.isShown || wanted.get(keyOf(link))?.isShown === true;
        if (!isPicture) wanted.set(keyOf(link), { ...link, isShown });
        return undefined;
      });
    collect(text);
    if (wanted.size === 0) return text; // Telling code from text takes a while.
    // The first pass read code as well, and a link found only there must store nothing.
    wanted.clear();
    await changeOutsideCode(text, collect);
    const stored = new Map<string, string>();
    for (const [key, link] of wanted) {
      const target = await this.storeFile(link, notePath, link.isShown);
      if (target) stored.set(key, target);
    }
    if (stored.size === 0) return text;
    return changeOutsideCode(text, (visible) =>
      changeFileReferences(visible, (link) => stored.get(keyOf(link))),
    );
  }

  /** Answers the text with the stored copies in place of the vault's pictures. */
  async importNoteImages(written: string, notePath: string): Promise<string> {
    // Each step works on the result of the one before. inlineReferences turns ![a][1] into
    // ![a](target), so pictures named at the end of a text have their target in place when
    // references are sought.
    const markdown = await readHtmlBlocks(await this.importCovers(written, notePath));
    const text = await inlineReferences(await replaceTags(markdown));
    // Covers and tags may have changed by now, so this text goes back and not the one that came
    // in.
    if (!text.includes('![')) return text;
    const references = await findOutsideCode(text, (visible) =>
      extractImageReferences(visible, this.config.imageExtensions),
    );
    const replacements = new Map<string, string>();
    for (const reference of references) {
      const stored = await this.store(reference, notePath);
      const { original, alt, title } = reference;
      if (stored) replacements.set(original, `!${toMarkdownLink(alt, stored, title)}`);
    }
    if (replacements.size === 0) return text;
    return changeOutsideCode(text, (visible) => replaceImageReferences(visible, replacements));
  }

  async resolveImagePath(link: FileLink, notePath: string): Promise<string | undefined> {
    const { place } = link;
    if (isOnAnotherComputer(place) || /^https?:\/\//.test(place)) return undefined;
    // With its folders, a path means this one file: others can have its name.
    const folders = /[\\/]/.test(place) ? [] : this.config.attachmentFolders;
    // For a wiki link to a.png in /v/sub/n.md, with the attachment folder assets, these are
    // /v/a.png, /v/sub/a.png and /v/assets/a.png, in this order. The first that is found wins.
    const candidates = [
      ...this.files.listPlaces(link, notePath),
      ...folders.map((folder) => path.join(this.vaultPath, folder, place)),
    ];
    for (const candidate of candidates) {
      const found = this.files.findAt(candidate) ?? ((await isFile(candidate)) ? candidate : undefined);
      if (found) return found;
    }
    // An absolute path is answered even if nothing lies there, so callers have to check it. Any
    // other place gets a last search by name through all folders.
    return path.isAbsolute(place) ? place : this.files.findBelow(place);
  }

  /** Properties name the cover of a book by its path alone. */
  private async importCovers(text: string, notePath: string): Promise<string> {
    const places = new Set<string>();
    changeCovers(text, (cover) => void places.add(cover));
    const stored = new Map<string, string>();
    for (const cover of places) {
      const link = { type: 'wiki', place: readPlace(cover) ?? '' } as const;
      const isPicture = this.config.imageExtensions.includes(extensionOf(link.place));
      // findInVault comes first because store warns of what it cannot find: a cover that names no
      // file of the vault is left as it is, without a warning.
      const file =
        isPicture && (await this.findInVault(link, notePath)) && (await this.store(link, notePath));
      if (file) stored.set(cover, file);
    }
    return stored.size === 0 ? text : changeCovers(text, (cover) => stored.get(cover));
  }

  private async store(link: FileLink, notePath: string): Promise<string | undefined> {
    const source = await this.resolveImagePath(link, notePath);
    if (!source && (await isStoredPicture(link.place))) return undefined;
    const problem = source ? await this.findFalseLink(source) : '找不到图片';
    if (!source || problem) {
      this.importer.addWarning(link.place, `${problem}（${path.basename(notePath)}）`);
      return undefined;
    }
    const stored =
      this.importedImages.get(source) ?? (await this.importer.processImage(source, this.vaultPath));
    if (stored) this.importedImages.set(source, stored);
    return stored;
  }

  /**
   * Answers undefined where the link is to stay as it is. Only a shown file is warned of when
   * missing, and not if findShownFile knows it; a plain link stays dead in silence.
   */
  private async storeFile(link: FileLink, notePath: string, isShown: boolean): Promise<string | undefined> {
    const source = await this.findInVault(link, notePath);
    if (!source) {
      const { place } = link;
      const isMissed = isShown && !(await findShownFile(place));
      if (isMissed) this.importer.addWarning(place, `找不到附件（${path.basename(notePath)}）`);
      return undefined;
    }
    if (!this.importedFiles.has(source)) {
      this.importedFiles.set(source, await this.importer.processAttachment?.(source));
    }
    return this.importedFiles.get(source);
  }

  /**
   * Holds files to the vault, which resolveImagePath does not: its answer can be an absolute path
   * elsewhere. The path is compared as written first, and then as the disk resolves it. What goes
   * back is the path as found rather than the real one, so that the keys of the maps match
   * allFiles.
   */
  private async findInVault(link: FileLink, notePath: string): Promise<string | undefined> {
    const found = await this.resolveImagePath(link, notePath);
    if (!found || !isInside(this.vaultPath, found)) return undefined;
    return (await realPathInside(this.vaultPath, found)) && found;
  }

  /** A link of the vault could have any file of this computer stored, and then synchronised. */
  private async findFalseLink(source: string): Promise<string | undefined> {
    if (this.importedImages.has(source)) return undefined;
    const real = await realpath(source).catch(() => undefined);
    if (real === undefined) return undefined; // The store tells of a file that is missing.
    if (await leadsOut(this.vaultPath, source)) return '链接指向 Vault 之外的文件，未导入';
    // The name behind the link counts: photo.png leading to notes.txt is refused unless txt is
    // among the picture extensions.
    return this.config.imageExtensions.includes(extensionOf(real)) ? undefined : '链接指向的不是图片';
  }
}

/** The same words can mean two files in the two kinds of links. */
function keyOf({ type, place }: FileLink): string {
  // [[a.pdf]] gives "wiki a.pdf" and [x](a.pdf) gives "markdown a.pdf"; listPlaces starts at the
  // top for the first and beside the note for the second.
  return `${type} ${place}`;
}

/** An export without pictures leaves those that the program has stored under their own names. */
async function isStoredPicture(imagePath: string): Promise<boolean> {
  return /^images\//i.test(imagePath) && (await findShownFile(imagePath)) !== undefined;
}
