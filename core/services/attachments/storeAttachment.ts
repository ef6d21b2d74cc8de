import { createHash, randomUUID } from 'node:crypto';
import { createReadStream } from 'node:fs';
import { mkdir, rename, rm, stat, writeFile } from 'node:fs/promises';
import path from 'node:path';
import type { Readable } from 'node:stream';
import type { StoredAttachment } from '../../../common/types/notes/attachment';
import { getUserDataPath } from '../../utils/files/userDataPath';
import { findExtension, shortenFileName } from './fileName';

/**
 * Keeps a file under a name that follows from its content, so that the same content is stored once. Where the user has
 * written in the file of that name meanwhile, the next name is taken. The content is opened only here: a stream that
 * fails while nobody listens ends the program.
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
    const extension = findExtension(displayName).toLowerCase();
    let name = sha1;
    while (!(await moveIntoPlace(temporary, path.join(folder, name + extension), sha1))) name = hash(name);
    return { relativePath: `attachments/${name}${extension}`, displayName };
  } finally {
    await rm(temporary, { force: true });
  }
}

/** Whether a stored file still holds what was attached, under its first name or a later one. */
export async function isAsAttached(file: string): Promise<boolean> {
  const { name } = path.parse(file);
  let candidate = await hashFile(file);
  for (let taken = 0; taken < 1000 && candidate !== name; taken++) candidate = hash(candidate);
  return candidate === name;
}

function toDisplayName(fileName: string): string {
  const name = fileName.split(/[\\/]/).at(-1) ?? '';
  return shortenFileName(name.replace(/[:*?"<>|\p{Cc}]/gu, '_')) || 'file';
}

/** Answers the SHA-1 of what it wrote. The file is closed by then, also after a failure: it could come back once removed. */
async function writeHashed(openContent: () => Readable, file: string): Promise<string> {
  const sha1 = createHash('sha1');
  const passHashed = async function* (): AsyncGenerator<Uint8Array> {
    for await (const chunk of openContent()) {
      sha1.update(chunk);
      yield chunk;
    }
  };
  await writeFile(file, passHashed(), { flag: 'wx', flush: true });
  return sha1.digest('hex');
}

/**
 * What is the same already stays. Of another content only the beginning is replaced, as its writing was once cut off: a
 * whole file is one that the user has opened and written in. Answers whether the content stands there now.
 */
async function moveIntoPlace(temporary: string, target: string, sha1: string): Promise<boolean> {
  const present = await stat(target).catch(() => undefined);
  if (present && present.size > 0) {
    const found = await hashFile(target);
    if (found === sha1) return true;
    const { size } = await stat(temporary);
    if (present.size >= size || found !== (await hashFile(temporary, present.size))) return false;
  }
  await rename(temporary, target);
  return true;
}

/** Of the first bytes only, if their number is given. */
async function hashFile(file: string, length = Number.POSITIVE_INFINITY): Promise<string> {
  const sha1 = createHash('sha1');
  for await (const chunk of createReadStream(file, { end: length - 1 })) sha1.update(chunk);
  return sha1.digest('hex');
}

function hash(text: string): string {
  return createHash('sha1').update(text).digest('hex');
}
