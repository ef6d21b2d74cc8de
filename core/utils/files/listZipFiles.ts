import type { Entry, ZipFile } from 'yauzl';

/**
 * The files of a ZIP archive by their names, which may lead anywhere. Open it with `decodeStrings: false`: the reader
 * would otherwise give up the whole archive at one name with "..".
 */
export async function listZipFiles(zip: ZipFile): Promise<ReadonlyMap<string, Entry>> {
  const { default: yauzl } = await import('yauzl');
  const files = new Map<string, Entry>();
  for await (const entry of zip.eachEntry()) {
    const { generalPurposeBitFlag, fileNameRaw, extraFields } = entry;
    const name = yauzl.getFileNameLowLevel(generalPurposeBitFlag, fileNameRaw, extraFields, false);
    if (!name.endsWith('/')) files.set(name, entry);
  }
  return files;
}
