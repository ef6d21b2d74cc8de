import { createWriteStream } from 'node:fs';
import { open } from 'node:fs/promises';
import type { Writable } from 'node:stream';
import { finished, pipeline } from 'node:stream/promises';
import type { ZipFile } from 'yazl';
import { errorCode } from '../../utils/codedError';
import { growBeside } from './unfinishedFiles';

/** Folders in the name are separated by "/". */
export type ZipEntry =
  | FileEntry
  | { readonly name: string; readonly content: string | Uint8Array }
  /** Made when its turn comes, as all together may be too large. */
  | { readonly name: string; readonly make: () => Promise<string> };

/** A copy of a file as it is when its turn comes. */
interface FileEntry {
  readonly name: string;
  readonly file: string;
  readonly compress?: boolean;
  /** One that has gone by then is left out. */
  readonly mayBeGone?: boolean;
}

interface ZipOptions {
  readonly compress?: boolean;
}

/** Puts a ZIP file in its place once it is complete: what was there before outlives a failure. */
export async function writeZip(target: string, entries: readonly ZipEntry[]): Promise<void> {
  await growBeside(target, (temporary) =>
    streamZip(entries, () => createWriteStream(temporary, { flags: 'wx', flush: true })),
  );
}

export async function streamZip(
  entries: readonly ZipEntry[],
  openOutput: () => Writable,
  options: ZipOptions = {},
): Promise<void> {
  const { ZipFile } = await import('yazl'); // most runs never need it
  const zip = new ZipFile();
  const output = openOutput();
  const written = pipeline(zip.outputStream, output);
  written.catch(() => {}); // It can fail before anybody waits for it. The last line tells.
  try {
    for (const entry of entries) {
      if ('file' in entry) await addFile(zip, entry, { written, ...options });
      else {
        const content = 'make' in entry ? await entry.make() : entry.content;
        zip.addBuffer(Buffer.from(content), entry.name, options);
      }
    }
    zip.end();
  } catch (error) {
    output.destroy(error instanceof Error ? error : undefined);
  }
  await written;
}

/** Done when the file is read. When the archive can't be written, nobody would read on. */
async function addFile(
  zip: ZipFile,
  { name, file, compress, mayBeGone }: FileEntry,
  { written, ...options }: ZipOptions & { readonly written: Promise<void> },
): Promise<void> {
  const handle = await open(file).catch((error: unknown) => {
    if (mayBeGone && errorCode(error) === 'ENOENT') return undefined;
    throw error;
  });
  if (!handle) return;
  const { mtime, mode } = await handle.stat();
  const contents = handle.createReadStream();
  try {
    zip.addReadStream(contents, name, { mtime, mode, compress, ...options });
    await Promise.race([finished(contents), written]);
  } finally {
    contents.destroy();
  }
}
