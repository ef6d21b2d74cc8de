import { createHash } from 'node:crypto';
import { existsSync, statSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import path from 'node:path';
import { writeFileAtomic } from '../../../../utils/files/atomicFile';
import { isWebPage, WebPageError } from '../../../../utils/webPage';
import { undoPercentEscapes } from '../../../images/percentEscapes';
import { isNotFound } from '../../webdav/errors';
import type { Pass } from '../Pass';
import { inRoot } from '../remoteFolder';
import { type AssetText, isMissed } from './references';

/** A text names a file that is neither here nor on the server. */
export class DeadLinkError extends Error {}

/** Texts write "my%20pic.png" for the file "my pic.png", unless there is one of that very name. */
export function localFile({ userDataPath }: Pass, asset: string): string {
  const asWritten = path.join(userDataPath, asset);
  return existsSync(asWritten) ? asWritten : path.join(userDataPath, undoPercentEscapes(asset));
}

/** An empty file is one whose download failed. */
export function hasLocalCopy(pass: Pass, asset: string): boolean {
  const file = localFile(pass, asset);
  return existsSync(file) && statSync(file).size > 0;
}

/** Null where only the server has it, or nobody misses it. Fails for a dead link. */
export async function findFileToSend(
  pass: Pass,
  asset: string,
  kind: '图片' | '附件',
  text: AssetText,
): Promise<string | null> {
  const file = localFile(pass, asset);
  if (existsSync(file)) return file;
  if (!(await isMissed(asset, text)) || (await pass.client.exists(inRoot(pass, asset)))) return null;
  const owner = text.note_type === 'todo' ? '待办' : '笔记';
  throw new DeadLinkError(`${kind}在本地和云端均不存在：${asset}（${owner}「${text.title}」）`);
}

/** After an upload that broke off, the server may have half of the file. */
export async function isOnServer(pass: Pass, asset: string): Promise<boolean> {
  const remotePath = inRoot(pass, asset);
  return !pass.sent.has(remotePath) && (await pass.client.exists(remotePath));
}

/**
 * Only the file's own folder is made; those above it come with the first filling. Other devices may fetch the file at any
 * moment, and never replace what they have got, so they must not find half of it.
 */
export async function sendFile(pass: Pass, asset: string, file: string): Promise<void> {
  const remotePath = inRoot(pass, asset);
  pass.sent.record([{ path: remotePath }]);
  const folder = path.posix.dirname(remotePath);
  await pass.client.createDirectory(`${folder}/`);
  // The same each time, so that what a broken upload leaves behind is written over, and short beside any name.
  const sender = createHash('sha256').update(`${pass.deviceId}|${asset}`).digest('hex').slice(0, 16);
  await pass.client.publishBinary(remotePath, await readFile(file), `${folder}/${sender}.tmp`);
  pass.sent.forget([remotePath]);
}

/** Whether there was anything in it; an empty file replaces none. */
export async function fetchFile(pass: Pass, asset: string): Promise<boolean> {
  const bytes = await pass.client.downloadBinary(inRoot(pass, asset));
  // A network that wants a login answers so, and what is here is never fetched again. An attached file may be a web page.
  const isPicture = asset.startsWith('images/');
  if (isPicture && isWebPage(new TextDecoder().decode(bytes.subarray(0, 1000)))) throw new WebPageError();
  if (bytes.length > 0) await writeFileAtomic(localFile(pass, asset), bytes);
  return bytes.length > 0;
}

/** The same for a file that a text names. One that nobody has and nobody misses counts as arrived. */
export async function fetchNamedFile(pass: Pass, asset: string, text: AssetText): Promise<boolean> {
  try {
    return await fetchFile(pass, asset);
  } catch (error) {
    if (isNotFound(error) && !(await isMissed(asset, text))) return true;
    throw error;
  }
}

/** Where a folder is truly missing, the upload into it tells. */
export async function tryToCreateFolder(pass: Pass, folder: string): Promise<void> {
  await pass.client.createDirectory(inRoot(pass, folder)).catch(() => {});
}
