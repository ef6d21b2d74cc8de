import path from 'node:path';
import type { SpeechModelProgress, Transcription } from '../../../common/types/ai/speech';

export const SPEECH_MODEL = 'Xenova/whisper-tiny';

/** What the model's thread is started with. */
export interface OfflineJob {
  readonly mode: keyof JobResults;
  readonly cacheDir: string;
  readonly audio: Uint8Array | null;
  readonly language: string | null;
}

export interface JobResults {
  readonly prepare: { readonly ready: true };
  readonly transcribe: Transcription;
}

export type JobMessage<Result = JobResults[keyof JobResults]> =
  | { readonly type: 'progress'; readonly data: SpeechModelProgress }
  | { readonly type: 'result'; readonly data: Result }
  | { readonly type: 'error'; readonly error: string };

/** Written once the whole model has been fetched and has loaded. */
export function getReadyMarker(cacheDir: string): string {
  return path.join(cacheDir, 'ready.json');
}
