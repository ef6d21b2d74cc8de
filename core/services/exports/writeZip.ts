import { randomUUID } from 'node:crypto';
import { createWriteStream } from 'node:fs';
import { rename, rm } from 'node:fs/promises';
import path from 'node:path';
import type { Writable } from 'node:stream';
import { pipeline } from 'node:stream/promises';

/** A copy of a file, or a content of its own. Folders in the name are separated by "/". */
export type ZipEntry =
  | { readonly name: string; readonly file: string; readonly compress?: boolean }
  | { readonly name: string; readonly content: string | Uint8Array };

/** Puts a ZIP file in its place once it is complete: what was there before outlives a failure. */
export async function writeZip(target: string, entries: readonly ZipEntry[]): Promise<void> {
  const temporary = path.join(path.dirname(target), `.${randomUUID()}.tmp`);
  try {
    await streamZip(entries, () => createWriteStream(temporary, { flags: 'wx', flush: true }));
    await rename(temporary, target);
  } finally {
    await rm(temporary, { force: true });
  }
}

export async function streamZip(
  entries: readonly ZipEntry[],
  openOutput: () => Writable,
  options: { readonly compress?: boolean } = {},
): Promise<void> {
  const { ZipFile } = await import('yazl'); // most runs never need it
  const zip = new ZipFile();
  for (const entry of entries) {
    if ('file' in entry) zip.addFile(entry.file, entry.name, { compress: entry.compress, ...options });
    else zip.addBuffer(Buffer.from(entry.content), entry.name, options);
  }
  zip.end();

  const output = openOutput();
  // The archive reports a file that it can't read here, and its stream would wait for ever.
  zip.on('error', (error) => output.destroy(error));
  await pipeline(zip.outputStream, output);
}
