import path from 'node:path';
import { attr, descendants, type XmlElement } from '../../../utils/xml';
import type { ZipView } from '../containers/zip';
import { entryBeside, xmlEntry } from './archiveEntries';

interface Relationship {
  readonly type: string;
  readonly path: string;
}

/** The addresses on the web that an entry of an Office package names, by id. */
export async function webAddresses(
  zip: ZipView,
  partPath: string,
): Promise<Map<string | null, string | null>> {
  const outer = (await listOf(zip, partPath)).filter((element) => attr(element, 'TargetMode') === 'External');
  return new Map(outer.map((element) => [attr(element, 'Id'), attr(element, 'Target')]));
}

async function listOf(zip: ZipView, partPath: string): Promise<XmlElement[]> {
  const name = `_rels/${path.posix.basename(partPath)}.rels`;
  return descendants(await xmlEntry(zip, entryBeside(partPath, name)), 'Relationship');
}

/** The entries that one entry of an Office package refers to, by id. What lies outside the package is left out. */
export async function relationships(zip: ZipView, partPath: string): Promise<Map<string, Relationship>> {
  const found = new Map<string, Relationship>();
  for (const element of await listOf(zip, partPath)) {
    const id = attr(element, 'Id');
    const target = attr(element, 'Target');
    if (!id || !target || attr(element, 'TargetMode') === 'External') continue;
    found.set(id, { type: attr(element, 'Type') ?? '', path: entryBeside(partPath, target) });
  }
  return found;
}
