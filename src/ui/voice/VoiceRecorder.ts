import { createStore } from 'zustand/vanilla';
import { registerEditorFlush } from '../../store/saving/saveBarrier';
import { type Microphone, openMicrophone } from './openMicrophone';
import { Recording, type RecordingTarget } from './Recording';
import { RecordingCopy } from './RecordingCopy';

interface VoiceState {
  readonly isRecording: boolean;
  readonly isTranscribing: boolean;
}

/** Before the editors, which then save the link with their text. */
const FLUSH_PRIORITY = -1;

/** Records speech for a note or another text. It lives as long as their editor, whether its button is shown or not. */
export class VoiceRecorder {
  readonly store = createStore<VoiceState>(() => ({ isRecording: false, isTranscribing: false }));
  private microphone?: Microphone;
  private isStarting = false;
  private isMounted = false;
  private isWindowClosing = false;

  /** `findTarget` is asked when a recording starts. */
  constructor(private readonly findTarget: () => RecordingTarget) {}

  /** Whether its editor or window has closed or is about to, so that nobody will see what it delivers. */
  get isLeft(): boolean {
    return !this.isMounted || this.isWindowClosing;
  }

  /** Answers what to do when the editor closes. */
  mount(): () => void {
    this.isMounted = true;
    return () => {
      this.isMounted = false;
      this.stop();
    };
  }

  readonly toggle = (): void => {
    if (this.microphone) this.stop();
    else if (!this.isStarting && !this.store.getState().isTranscribing) void this.start();
  };

  private async start(): Promise<void> {
    this.isStarting = true;
    try {
      const target = this.findTarget();
      const copy = new RecordingCopy();
      this.follow(await openMicrophone(copy.add), target, copy);
      if (!this.isMounted) this.stop();
    } catch (error) {
      console.error('启动录音失败:', error);
    } finally {
      this.isStarting = false;
    }
  }

  private stop(microphone = this.microphone): void {
    microphone?.stop();
    if (microphone !== this.microphone) return;
    this.microphone = undefined;
    this.store.setState({ isRecording: false });
  }

  /** Until it is saved, a recording keeps its window from closing. */
  private follow(microphone: Microphone, target: RecordingTarget, copy: RecordingCopy): void {
    this.microphone = microphone;
    this.store.setState({ isRecording: true });

    const ended = microphone.recording.then((audio) => {
      this.stop(microphone);
      if (audio.size === 0) {
        leaveBarrier();
        return undefined;
      }
      const recording = new Recording(audio, target, (isInserted) => {
        leaveBarrier();
        copy.drop().catch((error) => console.warn('清理录音片段失败:', error));
        if (isInserted) void this.transcribe(recording);
      });
      recording.saveUnwatched();
      return recording;
    });
    const leaveBarrier: () => void = registerEditorFlush(async ({ reason }) => {
      if (reason !== 'close') return;
      this.isWindowClosing = true;
      try {
        this.stop(microphone);
        await (await ended)?.save();
      } finally {
        this.isWindowClosing = false;
      }
    }, FLUSH_PRIORITY);
  }

  private async transcribe(recording: Recording): Promise<void> {
    this.store.setState({ isTranscribing: true });
    await recording.transcribe();
    this.store.setState({ isTranscribing: false });
  }
}
