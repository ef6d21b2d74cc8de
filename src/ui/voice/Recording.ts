import { errorMessage } from '../../../common/errorMessage';
import { findBridge, requireBridge } from '../../api/bridge';
import { sendAgain } from '../../store/saving/sendAgain';
import { readBytes } from '../../utils/media/readBytes';
import { decodeAudioBlob } from '../../utils/media/speechAudio';
import { notifyError, notifyFailure } from '../notify/notify';
import { recordingName } from './recordingName';

/** Where a recording goes. */
export interface RecordingTarget {
  readonly onAudioInsert: (path: string) => void | Promise<void>;
  readonly onTranscription?: (text: string, path: string) => void | Promise<void>;
}

const NOT_TRANSCRIBED = '转文字失败，录音已保留，可稍后重试';

/** What was said, on its way into a file and from there to its target. It keeps the bytes until they have arrived. */
export class Recording {
  private path?: string;
  private saving?: Promise<void>;

  constructor(
    private readonly audio: Blob,
    private readonly target: RecordingTarget,
    private readonly fileName = recordingName(audio.type),
    /** Told once, when the target has taken the recording. */
    private readonly onSaved: () => void,
  ) {}

  /** Can be tried again after a failure, of which the user is told. On a full disk it is, until there is room. */
  save(isRepeated = false): Promise<void> {
    this.saving ??= this.deliver().then(this.onSaved, (error) => {
      this.saving = undefined;
      console.error('保存录音失败:', error);
      if (!isRepeated) this.tellAndRepeat(errorMessage(error));
      throw error;
    });
    return this.saving;
  }

  saveUnwatched(): void {
    this.save().catch(() => undefined); // The user has been told.
  }

  /** Does nothing while speech recognition is off. Never rejects. */
  async transcribe(): Promise<void> {
    const { path, target } = this;
    const stt = findBridge()?.stt;
    if (!path || !target.onTranscription || !stt?.transcribe) return;
    try {
      const config = await stt.getConfig();
      if (!config.success || !config.data?.enabled) return;
      // The cloud service can't read WebM, and the offline model no compressed sound at all.
      const mustDecode = path.endsWith('.webm') || config.data.provider === 'offline';
      const answer = await stt.transcribe(mustDecode ? await decodeAudioBlob(this.audio) : path);
      if (!answer.success) notifyError(answer.error || NOT_TRANSCRIBED);
      else if (answer.data?.text) await target.onTranscription(answer.data.text, path);
    } catch (error) {
      console.error('自动转文字失败:', error);
      notifyError(NOT_TRANSCRIBED);
    }
  }

  private tellAndRepeat(failure: string): void {
    notifyFailure(failure, '保存录音失败', () => this.saveUnwatched());
    const send = () => this.save(true).catch(errorMessage);
    sendAgain(this, { failure, isWanted: () => true, send });
  }

  /** The file comes first, so that no note ever links to a missing one. */
  private async deliver(): Promise<void> {
    this.path ??= await this.store();
    await this.target.onAudioInsert(this.path);
  }

  private async store(): Promise<string> {
    const bytes = await readBytes(this.audio);
    const answer = await requireBridge().audio.saveFromBuffer(bytes, this.fileName);
    if (!answer.success || !answer.data) throw new Error(answer.success ? '' : answer.error);
    return answer.data;
  }
}
