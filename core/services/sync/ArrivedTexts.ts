import { textDigest } from '../../../common/textDigest';
import type { NoteRecord } from '../../../common/types/notes/note';
import { type NoteSnapshot, pickSnapshot } from '../../dao/notes/versions';
import { SyncDAO } from '../../dao/SyncDAO';
import { lacksPieces } from './textPieces';

/** Marks what an editor went on from: no index has ever named it. */
const FROM_EDITOR = { updated_at: 0 } as const;

type Note = NoteSnapshot & Pick<NoteRecord, 'id'>;

/**
 * An editor in which the user is typing goes on with the text from before a download, and its next save writes over what
 * came from the other computer. That save then travels as an ordinary edit, so here is the last chance to keep the words.
 */
export class ArrivedTexts {
  /** Until the next save of each note. No editor outlives the process, so none of it needs the disk. */
  private readonly byNote = new Map<number, { replaced: readonly NoteSnapshot[]; arrived: NoteSnapshot }>();

  constructor(private readonly syncDAO = new SyncDAO()) {}

  noteDownload(before: NoteSnapshot, arrived: Note): void {
    // An editor may have missed several downloads.
    const earlier = this.byNote.get(arrived.id)?.replaced ?? [];
    this.byNote.set(arrived.id, { replaced: [...earlier, before], arrived: pickSnapshot(arrived) });
  }

  /**
   * The downloaded text becomes a version if the save lacks something that it brought. The next pass joins the two where the
   * editor has never shown it: `blindBase` names the texts from which that has gone on.
   */
  noteSave(saved: Note, blindBase?: readonly string[]): void {
    const download = this.byNote.get(saved.id);
    if (!download) return;
    const { replaced, arrived } = download;
    const [before = arrived] = replaced;
    const isUndone = (field: 'title' | 'tags') =>
      arrived[field] !== before[field] && saved[field] === before[field];
    const isLost = isUndone('title') || isUndone('tags') || lacksPieces(saved, arrived, before);
    if (isLost) this.syncDAO.keepNoteVersion(saved.id, arrived);
    if (isLost && blindBase) {
      const base = replaced.findLast(({ content }) => blindBase.includes(textDigest(content))) ?? before;
      this.syncDAO.writeAgreedNote(saved.id, { ...base, ...FROM_EDITOR });
    }
    if (isLost || saved.content !== arrived.content) this.byNote.delete(saved.id);
  }
}
