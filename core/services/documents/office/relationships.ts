import path from 'node:path';
import { attr, descendants } from '../../../utils/xml';
import type { ZipView } from '../containers/zip';
import { entryBeside, xmlEntry } from './archiveEntries';

interface Relationship {
  readonly type: string;
  readonly path: string;
}

/** The entries that one entry of an Office package refers to, by id. What lies outside the package is left out. */
export async function relationships(zip: ZipView, partPath: string): Promise<Map<string, Relationship>> {
  const list = await xmlEntry(zip, entryBeside(partPath, `_rels/${path.posix.basename(partPath)}.rels`));
  const found = new Map<string, Relationship>();
  for (const element of descendants(list, 'Relationship')) {
    const id = attr(element, 'Id');
    const target = attr(element, 'Target');
    if (!id || !target || attr(element, 'TargetMode') === 'External') continue;
    found.set(id, { type: attr(element, 'Type') ?? '', path: entryBeside(partPath, target) });
  }
  return found;
}
