/*
 * Answers whether a newer release exists. A store build is answered at once, without a request.
 * Otherwise the release feed is asked first, and the redirect of the latest-release page serves as
 * second source when the feed refuses or fails. Both sources yield the same Release shape, which
 * is compared with the running version and joined to it. An error that gets past both becomes an
 * answer with an empty latestVersion and the address of the releases.
 */
import { errorMessage, messageWithCause } from '../../../common/errorMessage';
import { PROJECT } from '../../../common/projectAddresses';
import type { AppUpdate, AppUpdateCheck } from '../../../common/types/system/appUpdate';
import { getShell } from '../../shell';
import { validateObject } from '../../utils/ipcValidator';
import { compareVersions, extractVersionFromReleaseUrl, normalizeVersion } from './versions';

/**
 * The page is asked after the feed, not beside it, so the two waits can add up to about 28
 * seconds.
 */
const FEED_TIMEOUT_MS = 20_000;
const REDIRECT_TIMEOUT_MS = 8000;

type Release = Pick<AppUpdate, 'latestVersion' | 'downloadUrl' | 'publishedAt' | 'source'>;

/** Never fails: a failure is an answer that still tells the running version. */
export async function checkForAppUpdates(): Promise<AppUpdateCheck> {
  const { isStorePackage, version: currentVersion } = getShell().program;
  // The store updates the program itself, and its users must not be sent to an installer.
  if (isStorePackage) return { success: true, data: describeStoreBuild(currentVersion) };
  try {
    const release = await findRelease(currentVersion);
    // With 2.10.0 released and 2.9.9 running, the first difference is 10 - 9 = 1, an update. A
    // running version that is ahead of the release gives a negative number and so none.
    const hasUpdate = compareVersions(release.latestVersion, currentVersion) > 0;
    return { success: true, data: { currentVersion, hasUpdate, ...release } };
  } catch (error) {
    // Being offline is no fault of the program, and whoever asked is told by the answer.
    console.log('[update-check] Release page fallback failed:', messageWithCause(error));
    return {
      success: false,
      error: errorMessage(error) || 'Check for updates failed',
      data: {
        currentVersion,
        latestVersion: '',
        hasUpdate: false,
        downloadUrl: PROJECT.releases,
        publishedAt: '',
        source: 'github-release-page',
      },
    };
  }
}

function describeStoreBuild(version: string): AppUpdate {
  return {
    currentVersion: version,
    latestVersion: version,
    hasUpdate: false,
    managedByStore: true,
    downloadUrl: '',
    publishedAt: '',
    source: 'microsoft-store',
  };
}

async function findRelease(currentVersion: string): Promise<Release> {
  // allSettled turns a throw into a value, so the reason is still at hand after the page has been
  // asked.
  const [feed] = await Promise.allSettled([askReleaseFeed(currentVersion)]);
  if (feed.status === 'fulfilled') return feed.value ?? askReleasePage(currentVersion);
  // If this throws too, the page's error is the one that reaches the caller.
  const release = await askReleasePage(currentVersion);
  console.warn(
    '[update-check] GitHub API check failed, fallback to releases page:',
    messageWithCause(feed.reason),
  );
  return release;
}

/** Nothing when the feed gives no answer: it limits how often an address may ask. */
async function askReleaseFeed(currentVersion: string): Promise<Release | undefined> {
  const response = await getShell().network.fetch(PROJECT.releaseFeed, {
    redirect: 'follow',
    headers: {
      Accept: 'application/vnd.github+json',
      'User-Agent': `Zezar/${currentVersion}`,
      'X-GitHub-Api-Version': '2022-11-28',
    },
    signal: AbortSignal.timeout(FEED_TIMEOUT_MS),
  });
  return response.ok ? readRelease(await response.json()) : undefined;
}

function readRelease(entry: unknown): Release {
  const { tag_name, name, html_url, published_at } = validateObject(entry, 'release');
  // A missing or empty tag falls through to the release's name.
  const latestVersion = normalizeVersion(tag_name) || normalizeVersion(name);
  if (!latestVersion) throw new Error('The latest release names no version');
  return {
    latestVersion,
    downloadUrl: String(html_url || PROJECT.releases),
    publishedAt: String(published_at || ''),
    source: 'github-api',
  };
}

async function askReleasePage(currentVersion: string): Promise<Release> {
  const response = await requestLatestPage(currentVersion);
  const location = response.headers.get('location');
  // The redirect itself is the answer here, so a 200 is as useless as a 404.
  if (response.status < 300 || response.status > 399 || !location) {
    throw new Error(`Unexpected status ${response.status} while resolving latest release redirect`);
  }
  // A Location may be relative, so it is resolved against the address that was asked. One that
  // ends in /releases/tag/v2.4.1 gives "2.4.1"; one without a tag gives "" and throws below.
  const downloadUrl = new URL(location, PROJECT.latestRelease).href;
  const latestVersion = extractVersionFromReleaseUrl(downloadUrl);
  if (!latestVersion) throw new Error('Failed to parse latest version from release redirect URL');
  return { latestVersion, downloadUrl, publishedAt: '', source: 'github-release-page' };
}

async function requestLatestPage(currentVersion: string): Promise<Response> {
  try {
    // Following the redirect would lose the Location header, and HEAD suffices because no body is
    // read.
    return await getShell().network.fetch(PROJECT.latestRelease, {
      method: 'HEAD',
      redirect: 'manual',
      headers: { 'User-Agent': `Zezar/${currentVersion}` },
      signal: AbortSignal.timeout(REDIRECT_TIMEOUT_MS),
    });
  } catch (error) {
    // Other errors pass unchanged; a timeout gets a clearer message and keeps the original as its
    // cause.
    if (!(error instanceof Error) || error.name !== 'TimeoutError') throw error;
    throw new Error('Timeout while resolving latest release redirect', { cause: error });
  }
}
