import { createStore } from 'zustand';
import { makeId } from '../../../store/main/makeId';
import { pickFields, StoredItem } from '../../../store/StoredItem';
import { notifyError } from '../../../ui/notify/notify';
import { errorText } from '../actions/outcomes';
import { appendTranscript, type CaptureEntry, type PendingAttachment, toCaptureEntry } from './captureEntry';
import { choosePaths, type StoredFile, storeFile, storePath } from './storeFiles';

interface CaptureState {
  readonly text: string;
  readonly attachments: readonly PendingAttachment[];
  readonly isSubmitting: boolean;
  /** How many drops, pastes and choices of files are still being stored. */
  readonly imports: number;
}

type Gathered = Pick<CaptureState, 'text' | 'attachments'>;

/** Nothing while there is nothing to send, or something is under way. */
export function findSendable({
  text,
  attachments,
  isSubmitting,
  imports,
}: CaptureState): CaptureEntry | null {
  return isSubmitting || imports > 0 ? null : toCaptureEntry(text, attachments);
}

const NOTHING: CaptureState = { text: '', attachments: [], isSubmitting: false, imports: 0 };

const item = new StoredItem({ name: 'zezar-timeline-draft' });
const store = createStore<CaptureState>(() => item.layOver(NOTHING));
item.follow(store, (state) => pickFields(state, ['text', 'attachments']));

/** What the composer has gathered for the next record. It stays until it is sent, also when the composer goes. */
export class Capture {
  readonly store = store;

  /** `submit` fails when nothing was stored. */
  constructor(private readonly submit: (entry: CaptureEntry) => Promise<void>) {}

  readonly setText = (text: string): void => this.store.setState({ text });

  readonly addTranscript = (transcript: string): void =>
    this.store.setState(({ text }) => ({ text: appendTranscript(text, transcript) }));

  readonly addRecording = (path: string): void => this.add(describeRecording(path));

  readonly importFiles = (files: readonly File[]): Promise<void> =>
    this.whileImporting(async () => {
      for (const file of files) this.add(await storeFile(file));
    });

  readonly chooseFiles = (): Promise<void> =>
    this.whileImporting(async () => {
      for (const path of await choosePaths()) this.add(await storePath(path));
    });

  readonly remove = (id: string): void =>
    this.store.setState(({ attachments }) => ({
      attachments: attachments.filter((other) => other.id !== id),
    }));

  async send(): Promise<void> {
    const sent = this.store.getState();
    const entry = findSendable(sent);
    if (!entry) return;
    this.store.setState({ isSubmitting: true });
    try {
      await this.submit(entry);
      this.forget(sent);
    } catch (error) {
      notifyError(`没有记上：${errorText(error)}。内容还在输入框里，可以重试`);
    } finally {
      this.store.setState({ isSubmitting: false });
    }
  }

  /** For a recording that ends because the composer goes: it is sent with what was gathered, or all would be lost. */
  async sendRecording(path: string): Promise<void> {
    const gathered = this.store.getState();
    const sent: Gathered = gathered.isSubmitting ? { text: '', attachments: [] } : gathered;
    const recording = { ...describeRecording(path), id: makeId() };
    const entry = toCaptureEntry(sent.text, [...sent.attachments, recording]);
    if (entry) await this.submit(entry);
    this.forget(sent);
  }

  /** What was typed or dropped meanwhile belongs to the next record. */
  private forget(sent: Gathered): void {
    this.store.setState(({ text, attachments }) => ({
      text: text.startsWith(sent.text) ? text.slice(sent.text.length) : text,
      attachments: attachments.filter((attachment) => !sent.attachments.includes(attachment)),
    }));
  }

  private add(file: StoredFile): void {
    if (!file) return;
    this.store.setState(({ attachments }) => ({ attachments: [...attachments, { ...file, id: makeId() }] }));
  }

  private async whileImporting(work: () => Promise<void>): Promise<void> {
    this.store.setState(({ imports }) => ({ imports: imports + 1 }));
    try {
      await work();
    } finally {
      this.store.setState(({ imports }) => ({ imports: imports - 1 }));
    }
  }
}

function describeRecording(path: string): Omit<PendingAttachment, 'id'> {
  return { type: 'audio', name: '录音', path };
}
