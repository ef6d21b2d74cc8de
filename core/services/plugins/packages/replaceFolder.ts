import { existsSync } from 'node:fs';
import { cp, mkdir, realpath, rename, rm } from 'node:fs/promises';
import path from 'node:path';
import type { PluginManifest } from '../../../../common/types/plugins/plugin';
import { readManifest, validateManifest } from './manifest';
import { listFolders, SWAP_FOLDER } from './PluginFolders';

/**
 * Copies a plugin to its place among the installed ones. What is there stays until the copy is whole, so whatever
 * happens leaves the old plugin or the new one.
 */
export async function replaceFolder(source: string, target: string): Promise<PluginManifest> {
  const beside = (kind: string) => path.join(path.dirname(target), SWAP_FOLDER, kind, path.basename(target));
  const [fresh, aside] = [beside('new'), beside('old')];
  for (const folder of [fresh, aside]) {
    await remove(folder);
    await mkdir(path.dirname(folder), { recursive: true });
  }
  try {
    await cp(await realpath(source), fresh, { recursive: true, verbatimSymlinks: true });
    const manifest = validateManifest(await readManifest(fresh));
    if (existsSync(target)) await rename(target, aside);
    await rename(fresh, target);
    return manifest;
  } finally {
    await settle(aside, target);
    await remove(fresh);
  }
}

/** Puts back each plugin that a kill left aside without its successor. */
export async function recoverFolders(pluginsFolder: string): Promise<void> {
  const swap = path.join(pluginsFolder, SWAP_FOLDER);
  const old = path.join(swap, 'old');
  for (const aside of existsSync(old) ? await listFolders(old) : []) {
    await settle(aside, path.join(pluginsFolder, path.basename(aside)));
  }
  await remove(swap);
}

async function settle(aside: string, target: string): Promise<void> {
  if (existsSync(aside) && !existsSync(target)) await rename(aside, target);
  else await remove(aside);
}

function remove(folder: string): Promise<void> {
  return rm(folder, { recursive: true, force: true });
}
