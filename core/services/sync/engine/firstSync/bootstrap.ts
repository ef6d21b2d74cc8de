import { isNotFound } from '../../webdav/errors';
import { restoreMissingManifest } from '../manifest/pendingCommit';
import type { Pass } from '../Pass';
import { manifestPath } from '../remoteFolder';
import { initializeCleanSlate } from './cleanSlate';

/** The server's index, not yet checked; or, where there was none, how many files the first filling took. */
export async function bootstrap(
  pass: Pass,
): Promise<{ readonly index: unknown } | { readonly uploaded: number }> {
  try {
    return { index: await pass.client.downloadJson(manifestPath(pass)) };
  } catch (error) {
    if (!isNotFound(error)) throw error;
  }
  const cached = pass.cache.loadLocalManifest();
  if (cached?._pendingCommit) return { index: await restoreMissingManifest(pass, cached) };
  return { uploaded: await initializeCleanSlate(pass, cached) };
}
