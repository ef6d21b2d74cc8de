import { createStore } from 'zustand';
import { writeSpoken } from '../../../editor/voice/NoteVoice';
import { storeEach } from '../../../markdown/paste/storeEach';
import { makeId } from '../../../store/main/makeId';
import { pickFields, StoredItem } from '../../../store/StoredItem';
import { finishBeforeSaving } from '../../../store/saving/saveBarrier';
import { wordUnderWay } from '../../../store/saving/wordUnderWay';
import { regainUnsent, storeUnsent } from '../../../store/unsentItems';
import { useStore } from '../../../store/useStore';
import {
  type PendingAttachment,
  type StoredFile,
  storeChosen,
  storeFile,
} from '../../../ui/attachments/storeFile';
import { notifyError } from '../../../ui/notify/notify';
import { errorText } from '../actions/outcomes';
import { appendTranscript, type CaptureEntry, toCaptureEntry } from './captureEntry';
import { chooseFiles } from './chooseFiles';

interface CaptureState extends Gathered {
  readonly isSubmitting: boolean;
  /** How many drops, pastes and choices of files are still being stored. */
  readonly imports: number;
  /** What is being stored or could not be. It comes back once nothing else is written in the composer. */
  readonly unsent: readonly Gathered[];
}

interface Gathered {
  readonly text: string;
  readonly attachments: readonly PendingAttachment[];
}

/** Nothing while there is nothing to send, or something is under way. */
export function findSendable({
  text,
  attachments,
  isSubmitting,
  imports,
}: CaptureState): CaptureEntry | null {
  return isSubmitting || imports > 0 ? null : toCaptureEntry(text, attachments);
}

const PAUSE_MS = 1500;
const EMPTY: Gathered = { text: '', attachments: [] };
const NOTHING: CaptureState = { ...EMPTY, isSubmitting: false, imports: 0, unsent: [] };

const item = new StoredItem({ name: 'zezar-timeline-draft', store: storeUnsent });
const store = createStore<CaptureState>(() => item.layOver(NOTHING));
const followed = item.follow(store, (state) => pickFields(state, ['text', 'attachments', 'unsent']));
void regainUnsent.then(() => {
  followed.reload();
  bringBack();
});

/** What the composer has gathered for the next record. It stays until it is sent, also when the composer goes. */
export class Capture {
  readonly store = store;

  /** `submit` fails when nothing was stored. */
  constructor(private readonly submit: (entry: CaptureEntry) => Promise<void>) {}

  readonly setText = (text: string): void => this.store.setState({ text });

  /** The words stay with their recording, which may have been sent by now. */
  readonly addTranscript = async (transcript: string, recording: string): Promise<void> => {
    if (this.store.getState().isSubmitting) await endOfSubmission();
    const word = wordUnderWay();
    if (word) await word;
    const add = ({ text }: Gathered) => ({ text: appendTranscript(text, transcript) });
    const holds = ({ attachments }: Gathered) => attachments.some(({ path }) => path === recording);
    const state = this.store.getState();
    const note = useStore.getState().notes.find(({ content }) => content.includes(`](${recording})`));
    if (state.unsent.some(holds)) {
      const unsent = state.unsent.map((left) => (holds(left) ? { ...left, ...add(left) } : left));
      this.store.setState({ unsent });
    } else if (note && !holds(state)) {
      await writeSpoken(useStore.getState(), note.id, { text: transcript, recording });
    } else this.store.setState(add);
  };

  readonly addRecording = (path: string): void => this.add(describeRecording(path));

  readonly importFiles = (files: readonly File[]): Promise<void> =>
    this.whileImporting(() => this.addAll(files, storeFile));

  readonly chooseFiles = (): Promise<void> =>
    this.whileImporting(async () => this.addAll(await chooseFiles(), storeChosen));

  readonly remove = (id: string): void =>
    this.store.setState(({ attachments }) => ({
      attachments: attachments.filter((other) => other.id !== id),
    }));

  async send(): Promise<void> {
    const state = this.store.getState();
    const entry = findSendable(state);
    if (!entry) return;
    const sent: Gathered = { text: state.text, attachments: state.attachments };
    // What is typed meanwhile is the next record.
    this.store.setState({ ...EMPTY, unsent: [...state.unsent, sent], isSubmitting: true });
    try {
      await this.submit(entry);
      this.store.setState(({ unsent }) => ({ unsent: unsent.filter((other) => other !== sent) }));
    } catch (error) {
      notifyError(`没有记上：${errorText(error)}。内容会回到输入框里，可以重试`);
    } finally {
      this.store.setState({ isSubmitting: false });
      // Not into the middle of what is typed next.
      setTimeout(bringBack, PAUSE_MS);
    }
  }

  /** For a recording that ends because the window closes: it is sent with what was gathered. */
  async sendRecording(path: string): Promise<void> {
    const sent = this.store.getState();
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

  private addAll<Named extends Pick<File, 'name' | 'type'>>(
    files: readonly Named[],
    store: (file: Named) => Promise<StoredFile>,
  ): Promise<void> {
    const addEach = async () => {
      for (const file of await storeEach(files, store)) this.add(file);
    };
    return finishBeforeSaving(addEach());
  }

  private add(file: StoredFile): void {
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

function endOfSubmission(): Promise<void> {
  return new Promise((resolve) => {
    const stop = store.subscribe(({ isSubmitting }) => {
      if (isSubmitting) return;
      stop();
      resolve();
    });
  });
}

function bringBack(): void {
  const state = store.getState();
  const [next, ...unsent] = state.unsent;
  if (next && !state.isSubmitting && isEmpty(state)) store.setState({ ...next, unsent });
}

function isEmpty({ text, attachments, imports }: CaptureState): boolean {
  return text.trim() === '' && attachments.length === 0 && imports === 0;
}

function describeRecording(path: string): Omit<PendingAttachment, 'id'> {
  return { type: 'audio', name: '录音', path };
}
