/*
 * Reads the stored settings anew for each recording and sends it down one of two paths: to the
 * cloud, with a conversion where the format needs one, or to the model's own thread. Public calls
 * wrap their work in orFailure, so callers look at the success field instead of catching. Saving
 * the settings also tells the listeners of config-changed. At the end stop has to be called, and
 * the service can't be used for offline work or conversions after that.
 */
import { EventEmitter } from 'node:events';
import { readFile } from 'node:fs/promises';
import { trimTexts } from '../../../common/trimTexts';
import type {
  SpeechConfig,
  SpeechSettings,
  Transcription,
  TranscriptionOptions,
} from '../../../common/types/ai/speech';
import type { Failure, ResultEnvelope } from '../../../common/types/result';
import { SettingDAO } from '../../dao/SettingDAO';
import { UNREADABLE_SECRET } from '../../utils/secrets/secureValue';
import { orFailure } from '../attempt';
import { type CloudAccount, CloudSpeech } from './CloudSpeech';
import { readCloudAudio } from './cloudAudio';
import { convertToWav } from './convertToWav';
import { OfflineSpeech } from './OfflineSpeech';
import {
  createMissingSettings,
  hasUnreadableToken,
  readSpeechSettings,
  writeSpeechSettings,
} from './storedSettings';

/**
 * Shared by the account test and the transcription, so both refuse an incomplete account in the
 * same words.
 */
const NO_ACCOUNT = { success: false, error: '请先配置火山引擎 App ID 和 Access Token' } as const;

/** Turns speech into text, with the cloud service or with the model on this computer. Never throws. */
export class STTService extends EventEmitter<{ 'config-changed': [config: Partial<SpeechSettings>] }> {
  initialized = false;
  /**
   * Once aborted, the signal stays so. It also reaches conversions that are started later.
   */
  private readonly quitting = new AbortController();

  constructor(
    private readonly settingDAO = new SettingDAO(),
    private readonly cloud = new CloudSpeech(),
    readonly offline = new OfflineSpeech(),
  ) {
    super();
  }

  async initialize(): Promise<ResultEnvelope> {
    return orFailure('Failed to initialize STT Service:', () => {
      this.ensureDefaultSettings();
      // Set only after the defaults are stored, so a failure leaves it false.
      this.initialized = true;
      console.log('STT Service initialized');
      return { success: true };
    });
  }

  ensureDefaultSettings(): void {
    createMissingSettings(this.settingDAO);
  }

  async getConfig(): Promise<{ readonly success: true; readonly data: SpeechConfig } | Failure> {
    return orFailure('Failed to get STT config:', () => {
      const { provider, language, ...cloud } = readSpeechSettings(this.settingDAO);
      const isTokenUnreadable = hasUnreadableToken(this.settingDAO);
      const offline = this.offline.status();
      // Spreading false adds nothing, so isTokenUnreadable is there only when it is true.
      return {
        success: true,
        data: { provider, language, offline, ...cloud, ...(isTokenUnreadable && { isTokenUnreadable }) },
      };
    });
  }

  /** What the record leaves out gets its default. */
  async saveConfig(config: Partial<SpeechSettings>): Promise<ResultEnvelope> {
    return orFailure('Failed to save STT config:', () => {
      writeSpeechSettings(this.settingDAO, config);
      // Sent after writing, so listeners that read the settings find the new ones. They get the
      // record as it was passed in, without the defaults for what it leaves out.
      this.emit('config-changed', config);
      return { success: true, message: '配置已保存' };
    });
  }

  /**
   * Checks what was entered, not what is stored, so an account can be tried before it is saved.
   * Spaces around the values are cut off first.
   */
  async testConnection(entered: CloudAccount): Promise<ResultEnvelope> {
    const config = trimTexts(entered);
    return orFailure('Failed to test STT connection:', () =>
      hasAccount(config) ? this.testVolcengine(config.volcAppId, config.volcToken) : NO_ACCOUNT,
    );
  }

  async testVolcengine(appId: string, token: string): Promise<ResultEnvelope> {
    return this.cloud.testAccount(appId, token);
  }

  /** Takes a path or the bytes of a WAV file. */
  async transcribe(
    audioFile: string | Uint8Array,
    _options?: TranscriptionOptions,
  ): Promise<ResultEnvelope<Transcription>> {
    return orFailure('STT transcribe failed:', async (): Promise<ResultEnvelope<Transcription>> => {
      const answer = await this.getConfig();
      if (!answer.success) return answer;
      const config = answer.data;
      if (!config.enabled) return { success: false, error: 'STT功能未启用' };
      if (config.provider !== 'offline') {
        // An unreadable token comes out of the settings as an empty text. Without this check the
        // user would be told to enter an account that is already there.
        if (config.isTokenUnreadable) return { success: false, error: UNREADABLE_SECRET };
        return this.transcribeVolcengine(config, audioFile);
      }

      // The bytes go to the model as they are. Unlike the cloud path nothing is converted here, so
      // the file must already be 16 kHz mono WAV.
      const audio = typeof audioFile === 'string' ? await readFile(audioFile) : audioFile;
      return { success: true, data: await this.offline.run('transcribe', audio, config.language) };
    });
  }

  /**
   * Can also be called directly with an account that isn't stored. It therefore checks the account
   * itself, and it doesn't ask whether speech recognition is enabled.
   */
  async transcribeVolcengine(
    config: CloudAccount,
    audioFile: string | Uint8Array,
  ): Promise<ResultEnvelope<Transcription>> {
    if (!hasAccount(config)) return NO_ACCOUNT;
    return orFailure('Volcengine transcribe failed:', async () => {
      // The converter is handed over as a function, so that it runs only for files that need it.
      const audio = await readCloudAudio(audioFile, (file) => this._convertToWav(file));
      return { success: true, data: { text: await this.cloud.recognise(config, audio) } };
    });
  }

  _convertToWav(inputPath: string): Promise<Buffer | null> {
    return convertToWav(inputPath, this.quitting.signal);
  }

  /** Before the program ends: neither the converter nor the model's thread may outlive it. */
  async stop(): Promise<void> {
    // The abort comes first because the next step waits for the thread to end, and a converter
    // would go on running meanwhile.
    this.quitting.abort();
    await this.offline.stop();
  }
}

/**
 * The resource id isn't required, since the cloud request falls back to a default cluster.
 */
function hasAccount({ volcAppId, volcToken }: CloudAccount): boolean {
  return Boolean(volcAppId && volcToken);
}
