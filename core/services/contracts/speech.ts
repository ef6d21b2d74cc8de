import type { ResultEnvelope } from '../../../common/types/result';
import type { SpeechModelProgress, Transcription, TranscriptionOptions } from '../../../common/types/speech';
import type { Answering } from './answering';

/** What pages need of speech to text. */
export interface SpeechServices {
  sttService?: SpeechContract;
}

export interface SpeechContract {
  getConfig: Answering<'stt:get-config'>;
  saveConfig: Answering<'stt:save-config'>;
  testConnection: Answering<'stt:test-connection'>;
  /** Takes a path or the bytes themselves. */
  transcribe(
    audioFile: string | Uint8Array,
    options?: TranscriptionOptions,
  ): Promise<ResultEnvelope<Transcription>>;
  readonly offline: {
    /** Downloads the model. Fails while another job runs. */
    run(
      job: 'prepare',
      audio: null,
      options: null,
      onProgress: (progress: SpeechModelProgress) => void,
    ): Promise<{ readonly ready: true }>;
  };
}
