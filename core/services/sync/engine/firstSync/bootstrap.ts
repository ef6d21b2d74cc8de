import { readShared } from '../../sharedFiles';
import { isNotFound } from '../../webdav/errors';
import { TODOS_ID } from '../manifest/manifest';
import { restoreMissingManifest } from '../manifest/pendingCommit';
import type { Pass } from '../Pass';
import { getRemotePath, manifestPath } from '../remoteFolder';
import { type Filling, initializeCleanSlate } from './cleanSlate';

/** The server's index, not yet checked; or, where there was none, what the first filling did. */
export async function bootstrap(pass: Pass): Promise<{ readonly index: unknown } | Filling> {
  try {
    return { index: await readShared(pass, manifestPath(pass)) };
  } catch (error) {
    if (!isNotFound(error)) throw error;
  }
  const cached = await pass.cache.loadLocalManifest();
  if (!cached?._pendingCommit) return initializeCleanSlate(pass, cached);
  // An index always has the list of todos beside it. Without that, the folder was emptied after the commit had broken off.
  const isLostAlone = await pass.client.exists(getRemotePath(pass, TODOS_ID));
  if (isLostAlone) return { index: await restoreMissingManifest(pass, cached) };
  return initializeCleanSlate(pass, cached._pendingLocalCache ?? null);
}
