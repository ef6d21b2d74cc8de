import { getNoteByIdApi } from '../../api/notes';
import { saveQueue } from '../../store/saving/pageSaves';
import { isRefused, SaveRefused } from '../../store/saving/saveOutcome';
import type { RecordingTarget } from '../../ui/voice/Recording';
import { VoiceRecorder } from '../../ui/voice/VoiceRecorder';
import type { NoteEditing } from '../note/NoteEditing';
import { type Spoken, toMarkdown } from './spoken';

/** Writes at the caret of the shown note. Answers whether it could. */
type CaretWriter = (spoken: Spoken) => boolean;

const GONE = '开始录音的笔记已不存在';

/** Sees to it that a recording and its text go into the note in which it began, whichever is shown by then. */
export class NoteVoice {
  readonly recorder = new VoiceRecorder(() => this.findTarget());
  private writeAtCaret?: CaretWriter;

  constructor(private readonly editing: NoteEditing) {}

  /** Holds until the answered function is called. */
  followCaret(writer: CaretWriter): () => void {
    this.writeAtCaret = writer;
    return () => {
      if (this.writeAtCaret === writer) this.writeAtCaret = undefined;
    };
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
    if (this.writeInShown(noteId, spoken)) return;
    await saveQueue.add(noteId, async () => {
      const content = await readStoredText(noteId);
      // The note may have been opened meanwhile, and its editor would save over the stored text.
      if (this.writeInShown(noteId, spoken)) return undefined;
      return this.editing.notes.updateNote(noteId, { content: append(content, spoken) });
    });
  }

  private writeInShown(noteId: number, spoken: Spoken): boolean {
    const shown = this.editing.store.getState();
    if (shown.noteId !== noteId || shown.noteType === 'whiteboard') return false;
    // The preview has no caret, nor has an editor that is still loading.
    if (!this.writeAtCaret?.(spoken)) this.editing.edit({ content: append(shown.content, spoken) });
    return true;
  }
}

async function readStoredText(noteId: number): Promise<string> {
  const note = await getNoteByIdApi(noteId).catch((error) => {
    throw isRefused(error) ? new SaveRefused(GONE) : error;
  });
  if (note.is_deleted) throw new SaveRefused(GONE);
  if (note.note_type === 'whiteboard') throw new SaveRefused('开始录音的笔记已变为画布');
  return note.content;
}

/** As a paragraph of its own: the next line would still belong to a list or a table. */
function append(content: string, spoken: Spoken): string {
  const isApart = content === '' || content.endsWith('\n\n');
  const gap = content.endsWith('\n') ? '\n' : '\n\n';
  return content + (isApart ? '' : gap) + toMarkdown(spoken);
}
