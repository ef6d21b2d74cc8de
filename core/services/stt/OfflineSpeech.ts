import { existsSync } from 'node:fs';
import path from 'node:path';
import { Worker } from 'node:worker_threads';
import type { OfflineSpeechStatus, SpeechModelProgress } from '../../../common/types/ai/speech';
import { getUserDataPath } from '../../utils/files/userDataPath';
import { getReadyMarker, type JobMessage, type JobResults, type OfflineJob } from './offlineJob';

/** The speech model on this computer. Each job has a thread of its own, and nothing stays loaded between two. */
export class OfflineSpeech {
  private worker: Worker | null = null;
  private isStopped = false;

  constructor(
    private readonly cacheDir = path.join(getUserDataPath(), 'models', 'speech'),
    private readonly script = new URL('./speech-worker.js', import.meta.url),
  ) {}

  status(): OfflineSpeechStatus {
    return { ready: existsSync(getReadyMarker(this.cacheDir)), busy: this.worker !== null };
  }

  /** "prepare" downloads the model; "transcribe" takes 16 kHz mono WAV. Fails while another job runs. */
  async run<Mode extends keyof JobResults>(
    mode: Mode,
    audio: Uint8Array | null = null,
    language: string | null = null,
    onProgress?: (progress: SpeechModelProgress) => void,
  ): Promise<JobResults[Mode]> {
    const { ready, busy } = this.status();
    if (this.isStopped) throw interruption(0);
    if (busy) throw new Error('语音模型正在处理，请稍后再试');
    if (mode === 'transcribe' && !ready) throw new Error('请先到语音转文字设置下载离线模型');

    const workerData: OfflineJob = { mode, cacheDir: this.cacheDir, audio, language };
    const worker = new Worker(this.script, { workerData });
    this.worker = worker;
    try {
      return await new Promise((resolve, reject) => {
        worker.on('message', (message: JobMessage<JobResults[Mode]>) => {
          if (message.type === 'progress') onProgress?.(message.data);
          else if (message.type === 'result') resolve(message.data);
          else reject(new Error(message.error));
        });
        worker.on('error', reject);
        worker.on('exit', (code) => reject(interruption(code)));
      });
    } finally {
      await worker.terminate();
      this.worker = null;
    }
  }

  /** For good. The thread is asked to go: ending it in the middle of an inference can abort the whole process. */
  async stop(): Promise<void> {
    this.isStopped = true;
    const { worker } = this;
    if (!worker) return;
    worker.postMessage('stop');
    await new Promise((resolve) => worker.once('exit', resolve));
  }
}

function interruption(exitCode: number): Error {
  return new Error(`语音处理已中断 (${exitCode})`);
}
