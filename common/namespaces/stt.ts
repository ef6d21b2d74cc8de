/*
 * Ties the `stt:` channels to their signatures, for the speech settings, the transcription of a
 * recording and the offline model. Progress of the model comes through `onModelProgress`, apart
 * from the answer of `prepareOffline`.
 */
import { ask, listener, request } from '../bridgeMembers';
import type {
  AudioSource,
  SpeechConfig,
  SpeechModelProgress,
  SpeechSettings,
  Transcription,
  TranscriptionOptions,
} from '../types/ai/speech';
import type { ResultEnvelope } from '../types/result';

/** Speech to text. */
export const sttMembers = {
  getConfig: ask('stt:get-config')<() => ResultEnvelope<SpeechConfig>>(),
  /** Writes every field. */
  saveConfig: request('stt:save-config')<(config: SpeechSettings) => ResultEnvelope>(),
  /** Tries the account of the cloud service, saved or not. */
  testConnection:
    ask('stt:test-connection')<
      (config: Pick<SpeechSettings, 'volcAppId' | 'volcToken' | 'volcResourceId'>) => ResultEnvelope
    >(),
  transcribe: request('stt:transcribe', ['audioFile', 'options'])<
    (audioFile: AudioSource, options?: TranscriptionOptions) => ResultEnvelope<Transcription>,
    (recording: {
      /**
       * The second call form takes one record, whose keys are the names listed after the channel,
       * in the order of the positional parameters. A key renamed here must change in that list
       * too.
       */
      readonly audioFile: AudioSource;
      readonly options?: TranscriptionOptions;
    }) => ResultEnvelope<Transcription>
  >(),
  /** Downloads the offline model. */
  prepareOffline: request('stt:prepare-offline')<() => ResultEnvelope<{ readonly ready: true }>>(),
  onModelProgress: listener('stt:model-progress')<SpeechModelProgress>(),
} as const;
