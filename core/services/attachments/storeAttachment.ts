import { createHash, randomUUID } from 'node:crypto';
import { mkdir, rename, rm, stat, writeFile } from 'node:fs/promises';
import path from 'node:path';
import type { Readable } from 'node:stream';
import type { StoredAttachment } from '../../../common/types/notes/attachment';
import { getUserDataPath } from '../../utils/files/userDataPath';
import { findExtension, shortenFileName } from './fileName';

/**
 * Keeps a file under a name that follows from its content, so that the same content is stored once. The content is
 * opened only here: a stream that fails while nobody listens ends the program.
 */
export async function storeAttachment(
  openContent: () => Readable,
  fileName: string,
): Promise<StoredAttachment> {
  const folder = path.join(getUserDataPath(), 'attachments');
  await mkdir(folder, { recursive: true });
  const displayName = toDisplayName(fileName);
  const temporary = path.join(folder, `.${randomUUID()}.tmp`);
  try {
    const sha1 = await writeHashed(openContent, temporary);
    const storedName = sha1 + findExtension(displayName).toLowerCase();
    await moveIntoPlace(temporary, path.join(folder, storedName));
    return { relativePath: `attachments/${storedName}`, displayName };
  } finally {
    await rm(temporary, { force: true });
  }
}

function toDisplayName(fileName: string): string {
  const name = fileName.split(/[\\/]/).at(-1) ?? '';
  return shortenFileName(name.replace(/[:*?"<>|\p{Cc}]/gu, '_')) || 'file';
}

/** Answers the SHA-1 of what it wrote. The file is closed by then, also after a failure: it could come back once removed. */
async function writeHashed(openContent: () => Readable, file: string): Promise<string> {
  const hash = createHash('sha1');
  const passHashed = async function* (): AsyncGenerator<Uint8Array> {
    for await (const chunk of openContent()) {
      hash.update(chunk);
      yield chunk;
    }
  };
  await writeFile(file, passHashed(), { flag: 'wx', flush: true });
  return hash.digest('hex');
}

/** What is there stays, as it is the same. Only one of another size is replaced: its writing was once cut off. */
async function moveIntoPlace(temporary: string, target: string): Promise<void> {
  const present = await stat(target).catch(() => undefined);
  if (present?.size !== (await stat(temporary)).size) await rename(temporary, target);
}
