import { readFile } from 'node:fs/promises';
import path from 'node:path';

type DataKind = 'cMapUrl' | 'standardFontDataUrl' | 'wasmUrl';

/** The extractor insists on forward slashes, and on one at the end. */
export function toFolderUrl(folder: string): string {
  return `${folder.replaceAll(path.sep, '/')}/`;
}

/** Reads the extractor's character maps and fonts from the disk. The extractor creates it. */
export class NativeBinaryDataFactory {
  constructor(private readonly folders: Partial<Record<DataKind, string | null>>) {}

  async fetch({
    kind,
    filename,
  }: {
    readonly kind: DataKind;
    readonly filename: string;
  }): Promise<Uint8Array> {
    const folder = this.folders[kind];
    if (!folder) throw new Error(`Ensure that the \`${kind}\` API parameter is provided.`);
    const file = path.normalize(folder + filename);
    try {
      return new Uint8Array(await readFile(file));
    } catch (cause) {
      throw new Error(`Unable to load ${kind === 'cMapUrl' ? 'CMap' : 'font'} data at: ${file}`, { cause });
    }
  }
}
