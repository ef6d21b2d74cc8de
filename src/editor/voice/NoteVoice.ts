import { errorMessage } from '../../../common/errorMessage';
import type { NoteRecord } from '../../../common/types/notes/note';
import { getNoteByIdApi } from '../../api/notes';
import { writeWithWayBack } from '../../markdown/history/textHistories';
import { saveQueue } from '../../store/saving/pageSaves';
import { isRefused, SaveRefused } from '../../store/saving/saveOutcome';
import { wordUnderWay } from '../../store/saving/wordUnderWay';
import { useStore } from '../../store/useStore';
import { notifyFailure, notifyInfo } from '../../ui/notify/notify';
import type { RecordingTarget } from '../../ui/voice/Recording';
import type { NoteEditing } from '../note/NoteEditing';
import { placeSpoken, type Spoken, toMarkdown } from './spoken';

/** Writes at the caret of the shown note. Answers whether it could. */
type CaretWriter = (spoken: Spoken) => boolean;

const GONE = '录音所在的笔记已不存在';

/** Of the editors that are open in this page. */
const openVoices = new Set<NoteVoice>();

/** Sees to it that a recording and its text go into the note in which it began, whatever is shown by then. */
export class NoteVoice {
  private writeAtCaret?: CaretWriter;

  constructor(private readonly editing: NoteEditing) {}

  /** Answers what to do when the editor closes. */
  mount(): () => void {
    openVoices.add(this);
    return () => {
      openVoices.delete(this);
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
    this.write(noteId, spoken).catch((error) =>
      notifyFailure(error, '转文字的结果没保存上', () => this.writeLate(noteId, spoken)),
    );
  }

  /** Of a recording that starts now. */
  readonly findTarget = (): RecordingTarget => {
    const { noteId: startedIn, title } = this.editing.store.getState();
    if (startedIn === null) throw new Error('No note is shown');
    let noteId = startedIn;
    const write = async (spoken: Spoken) => {
      try {
        await this.write(noteId, spoken);
      } catch (error) {
        if (!isRefused(error)) throw error;
        noteId = await makeNote(title, spoken, errorMessage(error));
      }
    };
    return {
      onAudioInsert: (path) => write({ path }),
      onTranscription: (text, recording) => write({ text, recording }),
    };
  };

  private write(noteId: number, spoken: Spoken): Promise<void> {
    return writeSpoken(this.editing.notes, noteId, spoken);
  }

  writeInShown(noteId: number, spoken: Spoken): boolean {
    const shown = this.editing.store.getState();
    if (shown.noteId !== noteId || shown.noteType === 'whiteboard') return false;
    // The preview has no caret, nor has an editor that is still loading.
    if (!this.writeAtCaret?.(spoken)) this.editing.edit({ content: insertSpoken(shown.content, spoken) });
    return true;
  }
}

/** Into the editor that shows the note, or else into its stored text. */
export async function writeSpoken(
  notes: Parameters<typeof writeWithWayBack>[0],
  noteId: number,
  spoken: Spoken,
): Promise<void> {
  const word = wordUnderWay();
  if (word) await word;
  if (writeInShown(noteId, spoken)) return;
  await saveQueue.add(noteId, async () => {
    const { title, content } = await readStoredNote(noteId);
    // The note may have been opened meanwhile, and its editor would save over the stored text.
    if (writeInShown(noteId, spoken)) return;
    await writeWithWayBack(notes, noteId, { from: content, to: insertSpoken(content, spoken) });
    if ('path' in spoken) notifyInfo(`录音已放进笔记「${title || '未命名笔记'}」`);
  });
}

/** By then the note may be shown in another editor than the one where it all began. */
function writeInShown(noteId: number, spoken: Spoken): boolean {
  return [...openVoices].some((voice) => voice.writeInShown(noteId, spoken));
}

/** For what was said in a note that can't take it any more. Answers the new one. */
async function makeNote(formerTitle: string, spoken: Spoken, reason: string): Promise<number> {
  const title = `${formerTitle.trim() || '未命名笔记'}（录音）`;
  const fields = { title, content: toMarkdown(spoken), selectAfterCreate: false };
  const answer = await useStore.getState().createNote(fields);
  if (!answer.success) throw new Error(answer.error);
  notifyInfo(`${reason}，录音已放进新笔记「${title}」`);
  return answer.data.id;
}

async function readStoredNote(noteId: number): Promise<NoteRecord> {
  const note = await getNoteByIdApi(noteId).catch((error) => {
    throw isRefused(error) ? new SaveRefused(GONE) : error;
  });
  if (note.is_deleted) throw new SaveRefused(GONE);
  if (note.note_type === 'whiteboard') throw new SaveRefused('录音所在的笔记已变为画布');
  return note;
}

function insertSpoken(content: string, spoken: Spoken): string {
  const { at, text } = placeSpoken(content, spoken);
  return content.slice(0, at) + text + content.slice(at);
}
