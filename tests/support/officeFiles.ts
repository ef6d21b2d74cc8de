/*
 * Supplies the bytes of documents: fixtures come from the disk, while zip archives and compound
 * files are built in memory from names and contents, by way of one container that can be written
 * in either format.
 */
import { readFileSync } from 'node:fs';
import { CFB } from '@e965/xlsx';
import { inProject } from '../../scripts/paths.mjs';

type Entries = Readonly<Record<string, string | Buffer>>;

export function documentFixture(name: string): Buffer {
  return readFileSync(inProject('tests/fixtures/documents', name));
}

export function zipWith(entries: Entries): Buffer {
  return CFB.write(containerWith(entries), { type: 'buffer', fileType: 'zip', compression: true });
}

export function compoundFileWith(streams: Entries): Buffer {
  // Without a `fileType` the library writes its compound format.
  return CFB.write(containerWith(streams), { type: 'buffer' });
}

function containerWith(entries: Entries): unknown {
  const container: unknown = CFB.utils.cfb_new();
  for (const [name, contents] of Object.entries(entries)) {
    CFB.utils.cfb_add(container, name, Buffer.from(contents));
  }
  return container;
}
