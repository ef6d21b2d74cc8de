import { stat } from 'node:fs/promises';
import path from 'node:path';
import type { DocumentAttachment } from '../../../../common/types/notes/noteDocument';
import { IMAGE_EXTENSIONS } from '../../images/imageTypes';
import { undoPercentEscapes } from '../../images/percentEscapes';
import { toAttachmentName } from '../fileNames';
import { BundleFolder } from './BundleFolder';
import { listReferences } from './textReferences';

/** Those beyond it are reported as missing. */
const MAX_ATTACHMENTS = 500;

/** The stored files that go into a bundle, and where the links to them lead there. */
export class BundleFiles {
  readonly attachments = new BundleFolder('attachments');
  readonly pictures = new BundleFolder('images');
  /** By the number of the card. */
  readonly cardLinks = new Map<string, string>();
  /** By the path inside the user-data folder; that of an attachment in lower case. */
  readonly textLinks = new Map<string, string>();
  /** The names on the cards whose files the bundle doesn't have. */
  readonly missing: string[] = [];

  constructor(private readonly userDataFolder: string) {}

  /** Several cards can show the same file. */
  async addAttachment({ id, ref, name }: DocumentAttachment): Promise<void> {
    const storedPath = readStoredPath(ref);
    if (storedPath === undefined || !/^\d+$/.test(String(id))) return;

    const storedName = path.basename(storedPath);
    const key = storedPath.toLowerCase();
    if (!this.textLinks.has(key) && this.attachments.entries.length < MAX_ATTACHMENTS) {
      await this.add(this.attachments, storedPath, toAttachmentName(name, storedName), key);
    }
    const link = this.textLinks.get(key);
    this.cardLinks.set(String(id), link ? `./${link}` : '#missing-attachment');
    if (!link) this.missing.push(name || storedName);
  }

  /** The HTML holds its pictures itself, the Markdown only names them. */
  async addPictures(markdown: string): Promise<void> {
    for (const storedPath of new Set(listReferences(markdown))) {
      const isPicture = IMAGE_EXTENSIONS.includes(path.extname(storedPath).toLowerCase());
      const leadsUpwards = storedPath.split(/[\\/]/).includes('..');
      if (!isPicture || leadsUpwards || this.textLinks.has(storedPath)) continue;
      await this.add(this.pictures, storedPath, path.basename(storedPath));
    }
  }

  private async add(
    folder: BundleFolder,
    storedPath: string,
    fileName: string,
    key = storedPath,
  ): Promise<void> {
    const file = path.join(this.userDataFolder, storedPath);
    const status = await stat(file).catch(() => undefined);
    if (status?.isFile()) this.textLinks.set(key, folder.add(file, fileName));
  }
}

/** Undefined for anything but a file directly in one of the two folders. */
function readStoredPath(reference: string): string | undefined {
  const pattern = /^(?:app:\/\/)?\/*(attachments|audio)\/([^/\\]+)$/i;
  const [, folder = '', name = ''] = pattern.exec(String(reference ?? '').trim()) ?? [];
  const plainName = undoPercentEscapes(name);
  if (plainName === '' || /[\\/]|\.\./.test(plainName)) return undefined;
  return `${folder.toLowerCase()}/${plainName}`;
}
