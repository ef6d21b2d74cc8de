import { existsSync, statSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import path from 'node:path';
import { writeFileAtomic } from '../../../../utils/files/atomicFile';
import { undoPercentEscapes } from '../../../images/percentEscapes';
import type { Pass } from '../Pass';
import { inRoot } from '../remoteFolder';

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

/** Null where only the server has it. Fails where nobody does. */
export async function findFileToSend(
  pass: Pass,
  asset: string,
  kind: '图片' | '附件',
): Promise<string | null> {
  const file = localFile(pass, asset);
  if (existsSync(file)) return file;
  if (await pass.client.exists(inRoot(pass, asset))) return null;
  throw new Error(`${kind}在本地和云端均不存在：${asset}`);
}

/** Only the file's own folder is made; those above it come with the first filling. */
export async function sendFile(pass: Pass, asset: string, file: string): Promise<void> {
  const remotePath = inRoot(pass, asset);
  await pass.client.createDirectory(`${path.posix.dirname(remotePath)}/`);
  await pass.client.uploadBinary(remotePath, await readFile(file));
}

/** Whether there was anything in it; an empty file replaces none. */
export async function fetchFile(pass: Pass, asset: string): Promise<boolean> {
  const bytes = await pass.client.downloadBinary(inRoot(pass, asset));
  if (bytes.length > 0) await writeFileAtomic(localFile(pass, asset), bytes);
  return bytes.length > 0;
}

/** Where a folder is truly missing, the upload into it tells. */
export async function tryToCreateFolder(pass: Pass, folder: string): Promise<void> {
  await pass.client.createDirectory(inRoot(pass, folder)).catch(() => {});
}
