import { createHash } from 'node:crypto';
import { createReadStream } from 'node:fs';
import path from 'node:path';
import { errorMessage } from '../../../../../common/errorMessage';
import { extensionOf, isFile } from '../../../../utils/files/filePaths';
import { toAttachmentName } from '../../../exports/fileNames';
import { IMAGE_EXTENSIONS } from '../../../images/imageTypes';
import type { BaseProcessor } from '../../BaseProcessor';
import { findShownFile } from '../../findShownFile';
import { changeCovers } from '../../frontMatterBlock';
import { changeOutsideCode, findOutsideCode } from '../../outsideCode';
import { changeLinks, isStoredFile, LABEL } from '../../wikiLinks';
import { exists, numberedPath } from './FreeNames';
import { DESTINATION, isWebAddress, readDestination } from './links';

/** A picture or a link. */
const REFERENCE = new RegExp(String.raw`(?<!\\)(!?)\[(${LABEL})\]${DESTINATION}`, 'g');

/** The attachment folder of one export. Recordings and attached files stand in a note like pictures, and go there too. */
export class VaultAttachments {
  /** The name of each copy, by its source. */
  private readonly copies = new Map<string, string>();

  constructor(
    private readonly folder: string,
    private readonly exporter: Pick<BaseProcessor, 'copyFile' | 'addWarning'>,
  ) {}

  /** Answers the text with `refer`'s references to the copies. */
  async processImages(
    content: string,
    refer: (name: string, alt: string, bar: string, title?: string) => string,
  ): Promise<string> {
    if (!content.includes('](')) return content;
    const references = await findOutsideCode(content, (visible) => [...visible.matchAll(REFERENCE)]);
    const names = new Map<string, string>();
    for (const [, mark, label, written = ''] of references) {
      const target = readDestination(written);
      const isFile = mark ? !isWebAddress(target) : isStoredFile(target.replace(/^app:\/\//, ''));
      const name = isFile ? await this.exportImage(target, label) : undefined;
      if (name) names.set(written, name);
    }
    if (names.size === 0) return content;
    return changeOutsideCode(content, (visible) =>
      changeLinks(visible, (piece, bar) =>
        piece.replace(REFERENCE, (reference, mark: string, alt: string, written: string, title?: string) => {
          const name = names.get(written);
          return name ? mark + refer(name, alt, bar, title) : reference;
        }),
      ),
    );
  }

  /** The same for the pictures that properties name by their path. */
  async processCovers(content: string, refer: (name: string) => string): Promise<string> {
    const covers = new Set<string>();
    changeCovers(content, (cover) => void covers.add(cover));
    const names = new Map<string, string>();
    for (const cover of covers) {
      const isStored = isStoredFile(cover.replace(/^app:\/\//, ''));
      const name = isStored ? await this.exportImage(cover) : undefined;
      if (name) names.set(cover, refer(name));
    }
    return names.size === 0 ? content : changeCovers(content, (cover) => names.get(cover));
  }

  /** Answers the name of the copy; otherwise it records why there is none. */
  private async exportImage(target: string, label?: string): Promise<string | undefined> {
    let failure = '处理图片失败';
    try {
      const source = await findShownFile(target);
      failure = '导出图片失败';
      if (source) return this.copies.get(source) ?? (await this.copy(source, label));
      this.exporter.addWarning(`找不到图片文件: ${target}`, '跳过导出');
    } catch (error) {
      this.exporter.addWarning(`${failure}: ${target}`, errorMessage(error));
    }
    return undefined;
  }

  /** A file that holds the same bytes serves; one that holds others keeps its name. */
  private async copy(source: string, label?: string): Promise<string> {
    const { name, ext } = path.parse(toCopyName(path.basename(source), label));
    for (let number = 0; ; number++) {
      const copy = numberedPath(this.folder, name, ext, number);
      if (!(await exists(copy))) await this.exporter.copyFile(source, copy);
      else if (!(await isFile(copy)) || (await digest(copy)) !== (await digest(source))) continue;
      this.copies.set(source, path.basename(copy));
      return path.basename(copy);
    }
  }
}

/** The stored name of a document says nothing to people. Some signs would end its name in a link, or mean another. */
function toCopyName(storedName: string, label?: string): string {
  if (IMAGE_EXTENSIONS.includes(extensionOf(storedName))) return storedName;
  return toAttachmentName(label, storedName).replace(/[#^[\]%]/g, '-');
}

/** Piece by piece: an attached film may be larger than the memory. */
async function digest(file: string): Promise<string> {
  const hash = createHash('sha256');
  for await (const piece of createReadStream(file)) hash.update(piece);
  return hash.digest('hex');
}
