/*
 * Reads pages in worker threads, one for each call of `run`, and turns what can go wrong there
 * into a `ClipError`. The thread starts at once, gets its task by message when that is ready, and
 * answers with one message. It is ended in any case.
 */
import { Worker } from 'node:worker_threads';
import { errorMessage } from '../../../../common/errorMessage';
import { errorCode } from '../../../utils/codedError';
import { ClipError, tooLarge } from '../ClipError';
import type { PageContent, PageTask } from './readPage';

const LIMITS = { milliseconds: 120_000, megabytes: 2048 } as const;
const NO_ARTICLE = '没有识别到正文，可以改用浏览器扩展剪藏，或保存为书签';

/** A large page takes seconds to read. Each gets a thread of its own, whose memory goes with it. */
export class PageThreads {
  private readonly running = new Set<Worker>();

  constructor(private readonly script = new URL('./clip-worker.js', import.meta.url)) {}

  /** While a page is still being fetched, its thread gets ready. */
  async run(task: PageTask | Promise<PageTask>): Promise<PageContent> {
    const resourceLimits = { maxOldGenerationSizeMb: LIMITS.megabytes };
    // Tells the thread that it has time to load its parser before the task arrives.
    const workerData = { isPageComing: task instanceof Promise };
    const worker = new Worker(this.script, { workerData, resourceLimits });
    this.running.add(worker);
    let timer: NodeJS.Timeout | undefined;
    try {
      const content = await new Promise<PageContent | null>((resolve, reject) => {
        Promise.resolve(task).then((given) => {
          // The clock starts when the page is there, so a slow download doesn't use up the two
          // minutes.
          timer = setTimeout(() => reject(tooLarge()), LIMITS.milliseconds);
          worker.postMessage(given);
        }, reject);
        worker.once('message', resolve);
        worker.on('error', (error) => reject(explain(error)));
        // Catches a thread that ends without an answer. After a message or an error the promise is
        // settled, and this changes nothing.
        worker.once('exit', () => reject(new ClipError('SAVE_FAILED', '保存笔记失败')));
      });
      if (!content) throw new ClipError('NO_CONTENT', NO_ARTICLE);
      return content;
    } finally {
      clearTimeout(timer);
      this.running.delete(worker);
      void worker.terminate();
    }
  }

  stop(): void {
    // Each `run` still waiting then rejects through its `exit` listener and removes its own worker
    // from the set.
    for (const worker of this.running) void worker.terminate();
  }
}

function explain(error: unknown): ClipError {
  if (['ERR_WORKER_OUT_OF_MEMORY', 'TOO_LARGE'].includes(errorCode(error) ?? '')) return tooLarge();
  console.warn('[Clip] 解析网页失败:', errorMessage(error));
  return new ClipError('NO_CONTENT', NO_ARTICLE);
}
