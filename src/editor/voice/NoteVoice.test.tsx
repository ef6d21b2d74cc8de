/*
 * Runs the voice recorder, the note editing and the save barrier together against a stubbed
 * microphone and app bridge, to see where a recording and its words end up. Most tests call
 * record(), which starts recording in note 1, then show another note, stop, or flush the saves as
 * a closing window would. The outcome is read from a map that stands for the stored notes, and
 * from the toasts. The recorder and the set of open voices are shared by the whole page, so each
 * test has to clean up after itself.
 */
import { afterEach, expect, it, onTestFinished, vi } from 'vitest';
import { noteRecord } from '../../../common/testRecords';
import { textDigest } from '../../../common/textDigest';
import type { NoteChanges, NoteRecord } from '../../../common/types/notes/note';
import { toPageNote } from '../../store/main/notes/noteList';
import { flushEditorSaves } from '../../store/saving/saveBarrier';
import { subscribeNotify, type ToastEvent } from '../../ui/notify/notify';
import { voiceRecorder } from '../../ui/voice/VoiceRecorder';
import { NoteEditing } from '../note/NoteEditing';
import { NoteVoice } from './NoteVoice';

// The fixed answer lets a test check that the decoded audio is what gets transcribed.
vi.mock('../../utils/media/speechAudio', () => ({ decodeAudioBlob: async () => 'decoded' }));
afterEach(() => vi.unstubAllGlobals());

const PATH = 'audio/rec.webm';
const LINK = `![录音](${PATH})\n`;

/**
 * What is said becomes the bytes of the recording: 'hello' gives 5, and an empty string a
 * recording of size 0. The answered track shows whether the microphone was let go.
 */
function plugInMicrophone(said: string, canStart: boolean) {
  const track = { stop: vi.fn() };
  vi.stubGlobal('navigator', { mediaDevices: { getUserMedia: async () => ({ getTracks: () => [track] }) } });
  // The document's own blobs can't be read.
  vi.stubGlobal(
    'Blob',
    class {
      readonly type = 'audio/webm';
      readonly size = said.length;
      arrayBuffer = async () => new TextEncoder().encode(said).buffer;
    },
  );
  vi.stubGlobal(
    'MediaRecorder',
    class {
      static isTypeSupported = () => false;
      state = 'recording';
      onstop = () => {};
      ondataavailable = (_event: { readonly data: Blob }) => {};
      start() {
        // Fails only after the microphone has been opened, so the track still has to be stopped.
        if (!canStart) throw new Error('NotSupportedError');
      }
      stop() {
        this.state = 'inactive';
        this.ondataavailable({ data: new Blob() });
        // The data comes first and the end is told only after stop() has returned, in the order
        // that a browser keeps.
        queueMicrotask(this.onstop);
      }
    },
  );
  return track;
}

const isRecording = () => voiceRecorder.store.getState().startedAt !== undefined;

/** Starts a recording in the first of two notes. */
async function record({ said = 'hello', canStart = true, enabled = false } = {}) {
  const track = plugInMicrophone(said, canStart);
  // Stands for the stored notes: the bridge reads from this map, and updateNote and create write
  // to it.
  const notes = new Map<number, NoteRecord>(
    [1, 2].map((id) => [id, noteRecord({ id, title: 'Plan', content: `- ${id}` })]),
  );
  // The answer of a bridge call that went well; tests swap in a failure for a single call where
  // they need one.
  const done = async (data?: unknown): Promise<object> => ({ success: true, data });
  const saveFromBuffer = vi.fn((_bytes: Uint8Array, _name: string) => done(PATH));
  const transcribe = vi.fn(() => done({ text: '你好' }));
  const dropPieces = vi.fn(() => done());
  const onPutAway = vi.fn((_listener: () => void) => () => {});
  const create = ({ title, content }: Partial<NoteRecord>) => {
    notes.set(3, noteRecord({ id: 3, title, content }));
    return done(notes.get(3));
  };
  const getById = async (id: number) =>
    notes.has(id) ? done(notes.get(id)) : { success: false, error: '笔记不存在' };
  vi.stubGlobal('appBridge', {
    audio: { saveFromBuffer, keepPiece: done, dropPieces },
    stt: { getConfig: () => done({ enabled }), transcribe },
    window: { onPutAway },
    notes: { stageDraft: done, clearDraft: done },
    invoke: (channel: string, argument: number & Partial<NoteRecord>) =>
      channel === 'note:create' ? create(argument) : getById(argument),
  });
  // Collects the digests of the text that each save says it started from.
  const bases: NoteChanges['base'][] = [];
  let canSave = Promise.resolve();
  // Makes later saves wait until the answered function is called, so that a test can look at the
  // time in between.
  const holdSaves = () => {
    let goOn = () => {};
    canSave = new Promise((resolve) => {
      goOn = resolve;
    });
    return () => goOn();
  };
  const updateNote = async (id: number, { content, base }: NoteChanges) => {
    await canSave;
    bases.push(base);
    return done(notes.set(id, noteRecord({ id, content })));
  };
  const editing = new NoteEditing(
    { updateNote, findNote: () => undefined, togglePinNote: async () => ({ success: true }) },
    () => {},
  );
  const show = (id: number) => editing.show(toPageNote(notes.get(id) ?? noteRecord({ id })));
  const toasts: ToastEvent[] = [];
  onTestFinished(subscribeNotify((event) => event.type === 'toast' && toasts.push(event)));
  onTestFinished(editing.mount());
  show(1);

  const voice = new NoteVoice(editing);
  const unmount = voice.mount();
  onTestFinished(unmount);
  const toggle = () => voiceRecorder.toggle(voice.findTarget);
  toggle();
  // This second call must neither stop the recording nor open a second one, which the poll below
  // confirms.
  toggle(); // while the microphone is still being opened
  // The recorder outlives the test, and a transcription left pending on purpose would otherwise
  // still count as running in the next one.
  onTestFinished(() => {
    voiceRecorder.stop();
    voiceRecorder.store.setState({ isTranscribing: false });
  });
  await expect.poll(isRecording).toBe(canStart);
  const texts = () => [...notes.values()].map(({ content }) => content);
  return {
    voice,
    editing,
    toggle,
    unmount,
    track,
    notes,
    texts,
    show,
    toasts,
    saveFromBuffer,
    dropPieces,
    // Calls the listener registered last, as the app does when the window is hidden.
    putAway: () => onPutAway.mock.lastCall?.[0](),
    holdSaves,
    transcribe,
    bases,
  };
}

it('writes the recording and its words into the note where it began', async () => {
  const { toggle, show, texts, track, transcribe } = await record({ enabled: true });
  // With note 2 on show, the text has to reach note 1 by way of its stored content.
  show(2);
  toggle();
  await expect.poll(() => texts()).toEqual([`- 1\n\n${LINK}\n你好\n`, '- 2']);
  expect(transcribe.mock.calls).toEqual([['decoded']]);
  expect(track.stop).toHaveBeenCalled();
});

it('ends only for a closing window, which waits for the link but not for the words', async () => {
  const { texts, transcribe } = await record({ enabled: true });
  // An answer that never comes: had the closing flush waited for the words, the test would hang.
  transcribe.mockReturnValue(new Promise(() => {}));
  await flushEditorSaves({ reason: 'sync' });
  // Neither a sync nor a close that may leave the window in the tray ends the recording.
  await flushEditorSaves({ reason: 'close', mayStay: true }); // Into the tray.
  expect(isRecording()).toBe(true);
  await flushEditorSaves({ reason: 'close' });
  expect(texts()[0]).toContain(LINK);
  expect(voiceRecorder.store.getState()).toEqual({ startedAt: undefined, isTranscribing: true });
});

it('ends when its window is hidden, and says where it has gone', async () => {
  const { putAway, show, texts, toasts } = await record();
  // The toast is sent only when the link goes into a stored note that no editor shows, hence the
  // change to note 2.
  show(2);
  putAway();
  expect(isRecording()).toBe(false);
  await expect.poll(() => texts()[0]).toContain(LINK);
  await expect.poll(() => toasts).toMatchObject([{ message: '录音已放进笔记「Plan」' }]);
});

it('keeps what could not be stored for another try, and the window open', async () => {
  const { show, texts, toasts, saveFromBuffer } = await record();
  saveFromBuffer.mockResolvedValueOnce({ success: false, error: '磁盘已满' });
  show(2);
  // The rejected flush is what keeps the window open.
  await expect(flushEditorSaves({ reason: 'close' })).rejects.toThrow('磁盘已满');
  expect(toasts).toMatchObject([{ severity: 'error', action: { label: '重试' } }]);
  toasts[0]?.action?.onClick();
  await flushEditorSaves({ reason: 'close' });
  expect(texts()[0]).toBe(`- 1\n\n${LINK}`);
  // Both tries carry the same 5 bytes, so the recording was kept in memory after the failure.
  expect(saveFromBuffer.mock.calls.map(([bytes]) => bytes.length)).toEqual([5, 5]);
});

it('stores by itself what a full disk has refused, once there is room', async () => {
  const { toggle, texts, saveFromBuffer } = await record();
  saveFromBuffer.mockResolvedValueOnce({ success: false, error: '磁盘已满，请先腾出空间' });
  // The retry waits on a timer. The clock is faked only now, after record() has done its polling
  // in real time.
  vi.useFakeTimers({ shouldAdvanceTime: true });
  onTestFinished(() => void vi.useRealTimers());
  toggle();
  await vi.waitFor(() => expect(texts()[0]).toBe(`- 1\n\n${LINK}`), 6000);
});

it.each([
  ['gone', undefined],
  ['a whiteboard', noteRecord({ id: 1, note_type: 'whiteboard', content: '{}' })],
])('makes a note of its own for the recording when the first one is %s', async (_, note) => {
  // Note 1 is changed behind the back of the running recording, which finds out only when it
  // writes.
  const { toggle, show, notes, toasts } = await record({ enabled: true });
  show(2);
  if (note) notes.set(1, note);
  else notes.delete(1);
  toggle();
  // The words follow the link into note 3, because the target remembers the new note after the
  // first refusal.
  await expect.poll(() => notes.get(3)?.content).toBe(`${LINK}\n你好\n`);
  expect(toasts).toMatchObject([{ message: expect.stringContaining('Plan（录音）') }]);
  // The former note must be left as it was: still missing, or the very same whiteboard.
  expect(notes.get(1)).toBe(note);
});

it('goes on when its editor has gone', async () => {
  const { toggle, unmount, texts } = await record();
  // With its voice no longer among the open ones, the text goes into the stored note although the
  // recording began in an editor.
  unmount();
  await flushEditorSaves();
  expect(isRecording()).toBe(true);
  toggle();
  await expect.poll(() => texts()[0]).toBe(`- 1\n\n${LINK}`);
});

it('keeps the safety copy until the note with the link is stored', async () => {
  const { toggle, editing, texts, dropPieces, holdSaves } = await record();
  const goOn = holdSaves();
  toggle();
  await expect.poll(() => editing.store.getState().content).toContain(LINK);
  // Gives a copy that is dropped too early the time to show up; without the wait the next check
  // could pass by chance.
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(dropPieces).not.toHaveBeenCalled();
  goOn();
  await expect.poll(() => dropPieces).toHaveBeenCalledOnce();
  expect(texts()[0]).toContain(LINK);
});

it('writes late words into a note that nobody shows, and says from which text it went on', async () => {
  const { voice, show, texts, bases } = await record();
  show(2);
  voice.writeLate(1, { text: '你好' });
  await expect.poll(texts).toContain('- 1\n\n你好\n');
  // The base is the digest of the text as it was read, before the words were added.
  expect(bases).toContainEqual([textDigest('- 1')]);
});

it('hands late words to the editor that shows the note by then', async () => {
  // The empty recording stores nothing, so note 1 gets no link and only the late words count.
  const { voice: left, unmount, toggle } = await record({ said: '' });
  toggle();
  unmount();
  // A second editor now shows its own note 1, while the words still come from the voice that was
  // left.
  const { editing } = await record();
  editing.edit({ content: 'typed' });
  left.writeLate(1, { text: '你好' });
  // No waiting is needed: with no word under way, writeSpoken reaches the open editor before its
  // first await.
  expect(editing.store.getState().content).toBe('typed\n\n你好\n');
});

it('records on while the last recording is being written down', async () => {
  const { toggle, transcribe } = await record({ enabled: true });
  // Keeps the first transcription pending, so the second recording has to start beside it.
  transcribe.mockReturnValue(new Promise(() => {}));
  toggle();
  await expect.poll(() => voiceRecorder.store.getState().isTranscribing).toBe(true);
  toggle();
  await expect.poll(isRecording).toBe(true);
});

it('tells why there are no words, and keeps the recording', async () => {
  const { show, toggle, texts, toasts, transcribe } = await record({ enabled: true });
  transcribe.mockResolvedValue({ success: false, error: '额度不足' });
  show(2);
  toggle();
  await expect.poll(() => toasts.at(-1)).toMatchObject({ message: '额度不足' });
  // The link was written before the words were due, so a failed transcription takes nothing away
  // from it.
  expect(texts()[0]).toBe(`- 1\n\n${LINK}`);
});

it.each([
  [{ canStart: false }, ['录音失败：NotSupportedError']],
  [{ said: '' }, []],
])('frees the microphone and stores nothing with %j', async (trouble, said) => {
  const { track, saveFromBuffer, toasts } = await record(trouble);
  await flushEditorSaves({ reason: 'close' });
  // Once, although the closing flush also tries to end the recording.
  await expect.poll(() => track.stop).toHaveBeenCalledOnce();
  expect([saveFromBuffer.mock.calls, toasts.map(({ message }) => message)]).toEqual([[], said]);
});
