import { Worker } from 'node:worker_threads';
import { Errands } from '../../../../common/Errands';
import { DamagedModel, type EmbeddingAnswer, type EmbeddingRequest } from './embeddingMessages';

/** Where vectors come from. */
export interface Embedder {
  run(request: EmbeddingRequest): Promise<Float32Array>;
  close(): Promise<void>;
}

/** Runs the models on a thread that lasts, one request at a time. It starts at the first, and anew after a crash. */
export class EmbeddingThread implements Embedder {
  private worker?: Worker;
  private readonly requests = new Errands();
  private isClosed = false;

  constructor(private readonly script = new URL('./embedding-worker.js', import.meta.url)) {}

  run(request: EmbeddingRequest): Promise<Float32Array> {
    return this.requests.run(() => this.ask(request));
  }

  /** Waits for the request under way: ending the thread within an inference can abort the whole process. */
  async close(): Promise<void> {
    this.isClosed = true;
    await this.requests.run(() => this.worker?.terminate());
  }

  private async ask(request: EmbeddingRequest): Promise<Float32Array> {
    if (this.isClosed) throw new Error('Embedder not initialized');
    this.worker ??= this.start();
    const answer = await exchange(this.worker, request);
    if ('error' in answer) throw answer.isDamaged ? new DamagedModel(answer.error) : new Error(answer.error);
    return answer.vector;
  }

  private start(): Worker {
    const worker = new Worker(this.script);
    const forget = () => {
      if (this.worker === worker) this.worker = undefined;
    };
    return worker.on('error', forget).on('exit', forget);
  }
}

/** Only while it works does the thread keep the process alive. */
function exchange(worker: Worker, request: EmbeddingRequest): Promise<EmbeddingAnswer> {
  return new Promise((resolve) => {
    const finish = (answer: EmbeddingAnswer) => {
      worker.off('message', finish).off('error', onError).off('exit', onExit).unref();
      resolve(answer);
    };
    const onError = (error: Error) => finish({ error: error.message });
    const onExit = (code: number) => finish({ error: `Embedding thread ended (${code})` });
    worker.on('message', finish).on('error', onError).on('exit', onExit).ref();
    worker.postMessage(request);
  });
}
