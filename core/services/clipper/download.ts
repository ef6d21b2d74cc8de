import { getShell } from '../../shell';
import { readRedirect } from '../../utils/readRedirect';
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
    let address = url;
    for (let redirects = 0; redirects <= MAX_REDIRECTS; redirects++) {
      if (!mayLoad(address, pageUrl)) throw new LocalAddress('网页指向本机或局域网地址，已拒绝访问');
      const options = { headers, signal: request.signal, redirect: 'manual' } as const;
      const response = await getShell().network.fetch(address, options);
      const next = readRedirect(response, address)?.href;
      if (!next) return await read(response);
      await response.body?.cancel();
      address = next;
    }
    throw new Error('重定向次数过多');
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
