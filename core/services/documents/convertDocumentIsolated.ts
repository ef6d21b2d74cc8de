import { Worker } from 'node:worker_threads';
import { MAX_DOCUMENT_BYTES, MAX_HEAP_MB, TIMEOUT_MS, TOO_LARGE, TOO_LARGE_OR_DAMAGED } from './limits';
import type { DocumentConversionInput, DocumentConversionResult, WorkerAnswer } from './types';

interface IsolationOptions {
  readonly timeoutMs?: number;
  readonly script?: URL;
}

/** Each document gets a thread of its own, so a huge or damaged one costs bounded time and memory and stops nothing else. */
export async function convertDocumentIsolated(
  input: DocumentConversionInput,
  { timeoutMs = TIMEOUT_MS, script = new URL('./convert-worker.js', import.meta.url) }: IsolationOptions = {},
): Promise<DocumentConversionResult> {
  if (input.buffer.length > MAX_DOCUMENT_BYTES) throw new Error(TOO_LARGE);
  const worker = startWorker(script, input);
  const answer = worker && (await waitForAnswer(worker, timeoutMs));
  if (!answer) {
    const { convertDocument } = await import('./DocumentConverter');
    return convertDocument(input);
  }
  if ('error' in answer) throw new Error(answer.error);
  return answer.result;
}

function startWorker(script: URL, workerData: DocumentConversionInput): Worker | null {
  try {
    return new Worker(script, { workerData, resourceLimits: { maxOldGenerationSizeMb: MAX_HEAP_MB } });
  } catch (error) {
    console.warn('[Documents] 无法启动转换线程:', error);
    return null;
  }
}

/** Null when the thread never came to run. An error after that is the document's, and would hit the core as well. */
async function waitForAnswer(worker: Worker, timeoutMs: number): Promise<WorkerAnswer | null> {
  let timer: NodeJS.Timeout | undefined;
  let isOnline = false;
  try {
    return await new Promise<WorkerAnswer | null>((resolve, reject) => {
      timer = setTimeout(() => reject(new Error('文件解析超时，文件可能过大或已损坏')), timeoutMs);
      worker.once('online', () => {
        isOnline = true;
      });
      worker.once('message', resolve);
      worker.on('error', (error) => (isOnline ? reject(error) : resolve(null)));
      worker.once('exit', (code) => reject(new Error(code === 0 ? '文件解析失败' : TOO_LARGE_OR_DAMAGED)));
    });
  } finally {
    clearTimeout(timer);
    void worker.terminate();
  }
}
