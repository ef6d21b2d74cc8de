/** Speech recognition: a cloud service, or a model on this computer. The token is in clear here. */
export interface SpeechSettings {
  readonly provider: 'volcengine' | 'offline';
  /** For the offline model; "auto" lets it find out. */
  readonly language: string;
  readonly enabled: boolean;
  readonly volcAppId: string;
  readonly volcToken: string;
  readonly volcResourceId: string;
}

export interface SpeechConfig extends SpeechSettings {
  /** There is one, and it stays, but the system's keyring is closed. */
  readonly isTokenUnreadable?: boolean;
  readonly offline: OfflineSpeechStatus;
}

export interface OfflineSpeechStatus {
  /** The model has been downloaded. */
  readonly ready: boolean;
  readonly busy: boolean;
}

/**
 * A file path, absolute or relative to the user-data folder, or the bytes of a WAV file (16 kHz, mono, 16 bit) as
 * bytes or as a list of their values.
 */
export type AudioSource = string | Uint8Array | readonly number[];

/** No option has a meaning yet. */
export type TranscriptionOptions = Readonly<Record<string, unknown>>;

export interface Transcription {
  readonly text: string;
}

/** The download of the offline model, as far as its loader tells. */
export interface SpeechModelProgress {
  readonly status?: string;
  /** Percent of the file at hand. */
  readonly progress?: number;
}
