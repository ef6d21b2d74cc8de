import { mkdir, open, rename, rm } from 'node:fs/promises';
import path from 'node:path';
import { errorMessage, messageWithCause } from '../../../common/errorMessage';
import { getShell } from '../../shell';
import { explainBreak } from '../../utils/explainBreak';
import { isHtml, WebPageError } from '../../utils/webPage';
import { getModelHosts } from './modelHosts';

const DOWNLOAD_HEADER_TIMEOUT_MS = 15_000;

interface ModelFiles {
  readonly modelId: string;
  /** Relative paths. They get their final names in this order, so the one that marks a model as whole goes last. */
  readonly files: readonly string[];
  readonly folder: string;
  readonly signal?: AbortSignal;
  readonly onBytes?: (count: number) => void;
  readonly hosts?: readonly string[];
  readonly headerTimeoutMs?: number;
}

/** Fetches a model's files through the user's proxy. None has its final name until all are complete. */
export async function downloadModelFiles(download: ModelFiles): Promise<void> {
  const targets = download.files.map((file) => ({ file, target: path.join(download.folder, file) }));
  let hosts = download.hosts ?? getModelHosts();
  try {
    for (const { file, target } of targets) {
      const { host, body } = await openModelFile({ ...download, hosts }, file);
      // One that is blocked holds up the first file only.
      hosts = [host, ...hosts.filter((other) => other !== host)];
      await save(body, `${target}.part`, download).catch((error: unknown) => {
        throw explainBreak(error);
      });
    }
    download.signal?.throwIfAborted();
    for (const { target } of targets) await rename(`${target}.part`, target);
  } catch (error) {
    await Promise.allSettled(targets.map(({ target }) => rm(`${target}.part`, { force: true })));
    throw new Error(`下载失败：${messageWithCause(error)}`, { cause: error });
  }
}

async function save(body: AsyncIterable<Uint8Array>, part: string, { onBytes }: ModelFiles): Promise<void> {
  await mkdir(path.dirname(part), { recursive: true });
  const file = await open(part, 'w');
  try {
    for await (const chunk of body) {
      await file.writeFile(chunk);
      onBytes?.(chunk.length);
    }
    // After a power cut the rename could otherwise be on the disk before the content.
    await file.sync();
  } finally {
    await file.close();
  }
}

async function openModelFile(download: ModelFiles & { readonly hosts: readonly string[] }, file: string) {
  let failure: unknown = new Error('无法连接模型下载源');
  for (const host of download.hosts) {
    try {
      return { host, body: await request(`${host}/${download.modelId}/resolve/main/${file}`, download) };
    } catch (error) {
      if (download.signal?.aborted) throw error;
      console.log('[Mem0] Download', file, 'from', host, 'failed:', errorMessage(error));
      failure = error;
    }
  }
  throw failure;
}

/** The limit is for the headers alone: the body may take as long as it needs. */
async function request(
  address: string,
  { signal, headerTimeoutMs = DOWNLOAD_HEADER_TIMEOUT_MS }: ModelFiles,
): Promise<AsyncIterable<Uint8Array>> {
  signal?.throwIfAborted();
  const abort = new AbortController();
  signal?.addEventListener('abort', () => abort.abort(signal.reason), { once: true });
  const timer = setTimeout(() => abort.abort(new Error('连接超时')), headerTimeoutMs);
  try {
    const response = await getShell().network.fetch(address, {
      signal: abort.signal,
      redirect: 'follow',
      maxBytes: Number.POSITIVE_INFINITY,
    });
    // Kept as a file of the model, it would fail much later and without a reason.
    if (response.ok && isHtml(response)) throw new WebPageError();
    // Taken at once: once nobody holds the response, its unread body is emptied without an error.
    if (response.ok && response.body) return response.body.values();
    abort.abort();
    throw new Error(`HTTP ${response.status}`);
  } finally {
    clearTimeout(timer);
  }
}
