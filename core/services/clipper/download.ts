import { getShell } from '../../shell';

export const FETCH_TIMEOUT_MS = 20_000;

/** Requests an address and lets `read` take what it wants of the answer. The time limit covers both. */
export async function download<Result>(
  url: string,
  headers: Record<string, string>,
  read: (response: Response) => Promise<Result>,
): Promise<Result> {
  const request = new AbortController();
  const timer = setTimeout(() => request.abort(new DownloadTimeout()), FETCH_TIMEOUT_MS);
  try {
    return await read(await getShell().network.fetch(url, { headers, signal: request.signal }));
  } catch (error) {
    throw request.signal.aborted ? request.signal.reason : error;
  } finally {
    clearTimeout(timer);
    // What was not read would keep its connection.
    request.abort();
  }
}

export class DownloadTimeout extends Error {}

export function readMediaType({ headers }: Response): string {
  return headers.get('content-type')?.split(';')[0]?.trim() ?? '';
}
