import { readShared } from '../../sharedFiles';
import { isNotFound } from '../../webdav/errors';
import { restoreMissingManifest } from '../manifest/pendingCommit';
import type { Pass } from '../Pass';
import { manifestPath } from '../remoteFolder';
import { type Filling, initializeCleanSlate } from './cleanSlate';

/** The server's index, not yet checked; or, where there was none, what the first filling did. */
export async function bootstrap(pass: Pass): Promise<{ readonly index: unknown } | Filling> {
  try {
    return { index: await readShared(pass, manifestPath(pass)) };
  } catch (error) {
    if (!isNotFound(error)) throw error;
  }
  const cached = await pass.cache.loadLocalManifest();
  if (cached?._pendingCommit) return { index: await restoreMissingManifest(pass, cached) };
  return initializeCleanSlate(pass, cached);
}
