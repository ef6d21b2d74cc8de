import { errorMessage } from '../../../common/errorMessage';
import { getNoteByIdApi } from '../../api/notes';
import { saveQueue } from '../../store/saving/pageSaves';
import { isRefused, SaveRefused } from '../../store/saving/saveOutcome';
import { TextBase } from '../../store/saving/TextBase';
import { notifyWithAction } from '../../ui/notify/notify';
import type { RecordingTarget } from '../../ui/voice/Recording';
import { VoiceRecorder } from '../../ui/voice/VoiceRecorder';
import type { NoteEditing } from '../note/NoteEditing';
import { type Spoken, toMarkdown } from './spoken';

/** Writes at the caret of the shown note. Answers whether it could. */
type CaretWriter = (spoken: Spoken) => boolean;

const GONE = '录音所在的笔记已不存在';

/** Of the editors that are open in this page. */
const openVoices = new Set<NoteVoice>();

/** Sees to it that a recording and its text go into the note in which it began, whichever is shown by then. */
export class NoteVoice {
  readonly recorder = new VoiceRecorder(() => this.findTarget());
  private writeAtCaret?: CaretWriter;

  constructor(private readonly editing: NoteEditing) {}

  /** Answers what to do when the editor closes. */
  mount(): () => void {
    openVoices.add(this);
    const endRecorder = this.recorder.mount();
    return () => {
      openVoices.delete(this);
      endRecorder();
    };
  }

  /** Holds until the answered function is called. */
  followCaret(writer: CaretWriter): () => void {
    this.writeAtCaret = writer;
    return () => {
      if (this.writeAtCaret === writer) this.writeAtCaret = undefined;
    };
  }

  /** For the words of a stored recording whose editor was left before they came. */
  writeLate(noteId: number, spoken: Spoken): void {
    this.write(noteId, spoken).catch((error) => {
      const retry = { label: '重试', onClick: () => this.writeLate(noteId, spoken) };
      notifyWithAction(`转文字的结果没保存上：${errorMessage(error) || '未知原因'}`, retry, 'error');
    });
  }

  private findTarget(): RecordingTarget {
    const { noteId } = this.editing.store.getState();
    if (noteId === null) throw new Error('No note is shown');
    return {
      onAudioInsert: (path) => this.write(noteId, { path }),
      onTranscription: (text) => this.write(noteId, { text }),
    };
  }

  private async write(noteId: number, spoken: Spoken): Promise<void> {
    if (writeInShown(noteId, spoken)) return;
    await saveQueue.add(noteId, async () => {
      const content = await readStoredText(noteId);
      // The note may have been opened meanwhile, and its editor would save over the stored text.
      if (writeInShown(noteId, spoken)) return;
      await new TextBase(content).save(this.editing.notes, noteId, { content: append(content, spoken) });
    });
  }

  writeInShown(noteId: number, spoken: Spoken): boolean {
    const shown = this.editing.store.getState();
    if (shown.noteId !== noteId || shown.noteType === 'whiteboard') return false;
    // The preview has no caret, nor has an editor that is still loading.
    if (!this.writeAtCaret?.(spoken)) this.editing.edit({ content: append(shown.content, spoken) });
    return true;
  }
}

/** By then the note may be shown in another editor than the one where it all began. */
function writeInShown(noteId: number, spoken: Spoken): boolean {
  return [...openVoices].some((voice) => voice.writeInShown(noteId, spoken));
}

async function readStoredText(noteId: number): Promise<string> {
  const note = await getNoteByIdApi(noteId).catch((error) => {
    throw isRefused(error) ? new SaveRefused(GONE) : error;
  });
  if (note.is_deleted) throw new SaveRefused(GONE);
  if (note.note_type === 'whiteboard') throw new SaveRefused('录音所在的笔记已变为画布');
  return note.content;
}

/** As a paragraph of its own: the next line would still belong to a list or a table. */
function append(content: string, spoken: Spoken): string {
  const isApart = content === '' || content.endsWith('\n\n');
  const gap = content.endsWith('\n') ? '\n' : '\n\n';
  return content + (isApart ? '' : gap) + toMarkdown(spoken);
}
