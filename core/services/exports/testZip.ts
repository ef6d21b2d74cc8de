/*
 * Unpacks a ZIP archive in memory by walking its central directory, from the end record to the
 * last entry.
 */
import { readFileSync } from 'node:fs';
import { inflateRawSync } from 'node:zlib';

/** The files in a ZIP archive by their names, in the archive's order. */
export function readZip(file: string): ReadonlyMap<string, Buffer> {
  const archive = readFileSync(file);
  const files = new Map<string, Buffer>();
  // The end record holds the offset of the central directory at byte 16.
  let entry = archive.readUInt32LE(archive.lastIndexOf('PK\x05\x06', undefined, 'latin1') + 16);
  while (archive.toString('latin1', entry, entry + 4) === 'PK\x01\x02') {
    const isPacked = archive.readUInt16LE(entry + 10) === 8;
    const size = archive.readUInt32LE(entry + 20);
    const nameEnd = entry + 46 + archive.readUInt16LE(entry + 28);
    // The local header is needed only to find the data: its extra field can differ in length from
    // the central one.
    const header = archive.readUInt32LE(entry + 42);
    const start = header + 30 + archive.readUInt16LE(header + 26) + archive.readUInt16LE(header + 28);

    const content = archive.subarray(start, start + size);
    files.set(archive.toString('utf8', entry + 46, nameEnd), isPacked ? inflateRawSync(content) : content);
    entry = nameEnd + archive.readUInt16LE(entry + 30) + archive.readUInt16LE(entry + 32);
  }
  return files;
}
