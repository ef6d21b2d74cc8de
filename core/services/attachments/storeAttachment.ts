import { createHash, randomInt, randomUUID } from 'node:crypto';
import { createReadStream } from 'node:fs';
import { mkdir, rm, writeFile } from 'node:fs/promises';
import path from 'node:path';
import type { Readable } from 'node:stream';
import type { StoredAttachment } from '../../../common/types/notes/attachment';
import { errorCode } from '../../utils/codedError';
import { moveFile } from '../../utils/files/atomicFile';
import { getUserDataPath } from '../../utils/files/userDataPath';
import { findExtension, shortenFileName } from './fileName';

/** So many names follow from a content, each from the one before. */
const NAMES = 1000;

/**
 * Keeps a file under one of the names that follow from its content. Each gets a file of its own, as the user writes in it: another
 * note may begin with the same template, here or on a computer that this one hasn't heard of yet. The content is opened only here:
 * a stream that fails while nobody listens ends the program.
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
    for (let step = randomInt(NAMES / 2); step > 0; step--) name = hash(name);
    while (!(await reserve(path.join(folder, name + extension)))) name = hash(name);
    await moveFile(temporary, path.join(folder, name + extension));
    return { relativePath: `attachments/${name}${extension}`, displayName };
  } finally {
    await rm(temporary, { force: true });
  }
}

/** Whether a stored file still holds what was attached, under its first name or a later one. */
export async function isAsAttached(file: string): Promise<boolean> {
  const { name } = path.parse(file);
  let candidate = await hashFile(file);
  for (let step = 0; step < NAMES && candidate !== name; step++) candidate = hash(candidate);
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

/** Whether the name was free. An empty file holds it until the content takes its place. */
async function reserve(file: string): Promise<boolean> {
  try {
    await writeFile(file, '', { flag: 'wx' });
    return true;
  } catch (error) {
    if (errorCode(error) !== 'EEXIST') throw error;
    return false;
  }
}

async function hashFile(file: string): Promise<string> {
  const sha1 = createHash('sha1');
  for await (const chunk of createReadStream(file)) sha1.update(chunk);
  return sha1.digest('hex');
}

function hash(text: string): string {
  return createHash('sha1').update(text).digest('hex');
}
