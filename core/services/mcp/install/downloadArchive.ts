/*
 * Streams a web resource into a local file and gives up when data stops coming. Request and body
 * share one abort signal, joined from the caller's and an internal one that the idle timer fires.
 * The file is opened only after a 200 answer, and is closed before a failure removes it.
 */
import { open, rm } from 'node:fs/promises';
import { getShell } from '../../../shell';
import { explainBreak } from '../../../utils/explainBreak';
import { followRedirects } from '../../../utils/followRedirects';

interface Download {
  readonly address: string;
  readonly destination: string;
  readonly signal: AbortSignal;
  readonly idleLimitMs: number;
  /** Only where the server tells the size. */
  readonly onProgress: (downloaded: number, total: number) => void;
}

/** One attempt. When it fails, nothing stays at the destination. */
export async function downloadArchive(download: Download): Promise<void> {
  const { address, destination, signal, idleLimitMs, onProgress } = download;
  const stop = new AbortController();
  const giveUp = () => stop.abort(new Error('下载超时（5分钟）- 请检查网络连接或代理设置'));
  const idle = setTimeout(giveUp, idleLimitMs);
  try {
    const response = await request(address, AbortSignal.any([signal, stop.signal]));
    // A missing header gives NaN, which fails `total > 0` below, so no progress is reported.
    const total = Number.parseInt(response.headers.get('content-length') ?? '', 10);
    await save(response, destination, (downloaded) => {
      // Each chunk restarts the countdown, so the limit is on silence, not on the whole download:
      // with 1000 ms, chunks 800 ms apart don't trip it.
      idle.refresh();
      if (total > 0) onProgress(downloaded, total);
    }).catch((error: unknown) => {
      throw explainBreak(error);
    });
  } catch (error) {
    await rm(destination, { force: true });
    // "fetch failed" tells nobody anything.
    throw error instanceof TypeError && error.cause instanceof Error && error.cause.message
      ? error.cause
      : error;
  } finally {
    clearTimeout(idle);
    // Lets go of a response whose body was left unread, as after a 404.
    stop.abort();
  }
}

async function request(address: string, signal: AbortSignal): Promise<Response> {
  const response = await followRedirects(address, (url) =>
    getShell().network.fetch(url, {
      signal,
      redirect: 'manual',
      headers: { 'Accept-Encoding': 'identity' },
      hasOwnTimeLimit: true,
      maxBytes: Number.POSITIVE_INFINITY,
    }),
  );
  if (response.status !== 200) throw new Error(`下载失败: HTTP ${response.status}`);
  return response;
}

async function save(
  { body }: Response,
  destination: string,
  onBytes: (soFar: number) => void,
): Promise<void> {
  const file = await open(destination, 'w');
  try {
    let soFar = 0;
    for await (const chunk of body ?? []) {
      await file.writeFile(chunk);
      soFar += chunk.length;
      onBytes(soFar);
    }
  } finally {
    await file.close();
  }
}
