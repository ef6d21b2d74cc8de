import { createStore } from 'zustand/vanilla';
import { findBridge } from '../../api/bridge';
import { flushEditorSaves, registerEditorFlush } from '../../store/saving/saveBarrier';
import { reportFailure } from '../notify/notify';
import { explainMicrophone, type Microphone, openMicrophone } from './openMicrophone';
import { Recording, type RecordingTarget } from './Recording';
import { RecordingCopy } from './RecordingCopy';

interface VoiceState {
  /** When the recording that runs has begun. */
  readonly startedAt?: number;
  readonly isTranscribing: boolean;
}

/** Before the editors, which then save the link with their text. */
const FLUSH_PRIORITY = -1;
/** By then the text with the link is stored. */
const AFTER_ALL_SAVES = 4;

/**
 * Records speech for a note or another text. It goes on until it is stopped, whatever the window shows meanwhile, or until the
 * window is put away: nothing would tell any more that the microphone is on.
 */
class VoiceRecorder {
  readonly store = createStore<VoiceState>(() => ({ isTranscribing: false }));
  /** Nobody will see any more what is delivered now. */
  isWindowClosing = false;
  private microphone?: Microphone;
  private isStarting = false;
  private lastWritten: Promise<unknown> = Promise.resolve();

  /** Stops the recording that runs, or starts one for the answered target. */
  toggle(findTarget: () => RecordingTarget): void {
    if (this.microphone) this.stop();
    else if (!this.isStarting) void this.start(findTarget);
  }

  readonly stop = (): void => this.end(this.microphone);

  private async start(findTarget: () => RecordingTarget): Promise<void> {
    this.isStarting = true;
    let isPutAway = false;
    const stopWatching = findBridge()?.window?.onPutAway(() => {
      isPutAway = true;
    });
    try {
      const target = findTarget();
      const copy = new RecordingCopy();
      const microphone = await openMicrophone(copy.add);
      this.follow(microphone, target, copy);
      if (isPutAway) this.end(microphone); // a headset can take seconds to answer
    } catch (error) {
      reportFailure(explainMicrophone(error), '录音');
    } finally {
      stopWatching?.();
      this.isStarting = false;
    }
  }

  private end(microphone?: Microphone): void {
    microphone?.stop();
    if (microphone !== this.microphone) return;
    this.microphone = undefined;
    this.store.setState({ startedAt: undefined });
  }

  /** Until it is saved, a recording keeps its window from closing. */
  private follow(microphone: Microphone, target: RecordingTarget, copy: RecordingCopy): void {
    this.microphone = microphone;
    this.store.setState({ startedAt: Date.now() });

    const stopWatching = findBridge()?.window?.onPutAway(() => this.end(microphone));
    const ended = microphone.recording.then((audio) => {
      stopWatching?.();
      this.end(microphone);
      if (audio.size === 0) {
        leaveBarrier();
        return undefined;
      }
      const recording = new Recording(audio, target, copy.name, () => {
        leaveBarrier();
        dropWhenStored(copy);
        void this.transcribe(recording);
      });
      recording.saveUnwatched();
      return recording;
    });
    const leaveBarrier: () => void = registerEditorFlush(async ({ reason, mayStay }) => {
      if (reason !== 'close' || mayStay) return;
      this.isWindowClosing = true;
      try {
        this.end(microphone);
        await (await ended)?.save();
      } finally {
        this.isWindowClosing = false;
      }
    }, FLUSH_PRIORITY);
  }

  /** One after the other, while the next one is being recorded. */
  private async transcribe(recording: Recording): Promise<void> {
    const before = this.store.getState().isTranscribing ? this.lastWritten : Promise.resolve();
    this.store.setState({ isTranscribing: true });
    const written = before.then(() => recording.transcribe()).catch(console.error);
    this.lastWritten = written;
    await written;
    if (this.lastWritten === written) this.store.setState({ isTranscribing: false });
  }
}

/** There is one for the page, as there is one microphone. */
export const voiceRecorder = new VoiceRecorder();

/** Until the text that names the recording is stored, a crash would leave nothing but the copy. */
function dropWhenStored(copy: RecordingCopy): void {
  let dropping: Promise<void> | undefined;
  const drop = () => {
    dropping ??= copy
      .drop()
      .catch((error) => console.warn('清理录音片段失败:', error))
      .finally(leaveBarrier);
    return dropping;
  };
  const leaveBarrier = registerEditorFlush(drop, AFTER_ALL_SAVES, () => true);
  // What can't be saved now is tried again, and comes back here.
  flushEditorSaves().catch((error) => console.warn('录音所在的文字还没有保存:', error));
}
