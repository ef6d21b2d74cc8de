import { getShell } from '../../shell';
import { followRedirects } from '../../utils/followRedirects';
import { mayLoad } from '../htmlToMarkdown/webTarget';

export const FETCH_TIMEOUT_MS = 20_000;
const MAX_REDIRECTS = 20;

interface DownloadOptions {
  readonly headers: Record<string, string>;
  /** The page that names the address. Unless it is on this computer or its network, the download isn't either. */
  readonly pageUrl: string;
}

/** Requests an address and lets `read` take what it wants of the answer. The time limit covers both. */
export async function download<Result>(
  url: string,
  { headers, pageUrl }: DownloadOptions,
  read: (response: Response) => Promise<Result>,
): Promise<Result> {
  const request = new AbortController();
  const timer = setTimeout(() => request.abort(new DownloadTimeout()), FETCH_TIMEOUT_MS);
  try {
    const ask = async (address: URL) => {
      if (!mayLoad(address.href, pageUrl)) throw new LocalAddress('网页指向本机或局域网地址，已拒绝访问');
      return getShell().network.fetch(address, { headers, signal: request.signal, redirect: 'manual' });
    };
    return await read(await followRedirects(url, ask, MAX_REDIRECTS));
  } catch (error) {
    throw request.signal.aborted ? request.signal.reason : error;
  } finally {
    clearTimeout(timer);
    // What was not read would keep its connection.
    request.abort();
  }
}

export class DownloadTimeout extends Error {}
export class LocalAddress extends Error {}

export function readMediaType({ headers }: Response): string {
  return headers.get('content-type')?.split(';')[0]?.trim() ?? '';
}
