import { open, rm } from 'node:fs/promises';
import { getShell } from '../../../shell';
import { explainBreak } from '../../../utils/explainBreak';

const MOST_REDIRECTS = 5;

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
  const request = new AbortController();
  const giveUp = () => request.abort(new Error('下载超时（5分钟）- 请检查网络连接或代理设置'));
  const idle = setTimeout(giveUp, idleLimitMs);
  try {
    const response = await follow(address, AbortSignal.any([signal, request.signal]));
    const total = Number.parseInt(response.headers.get('content-length') ?? '', 10);
    await save(response, destination, (downloaded) => {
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
    request.abort();
  }
}

async function follow(address: string | URL, signal: AbortSignal, redirects = 0): Promise<Response> {
  const response = await getShell().network.fetch(address, {
    signal,
    redirect: 'manual',
    headers: { 'Accept-Encoding': 'identity' },
    hasOwnTimeLimit: true,
    maxBytes: Number.POSITIVE_INFINITY,
  });
  const { status, headers } = response;
  if (status === 200) return response;
  const location = status === 301 || status === 302 ? headers.get('location') : null;
  if (!location) throw new Error(`下载失败: HTTP ${status}`);
  if (redirects === MOST_REDIRECTS) throw new Error('下载失败: 重定向次数过多');
  return follow(new URL(location, address), signal, redirects + 1);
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
