import type { NoteRecord } from '../../../common/types/notes/note';
import { type NoteSnapshot, pickSnapshot } from '../../dao/notes/versions';
import { SyncDAO } from '../../dao/SyncDAO';
import { lacksPieces } from './textPieces';

type Note = NoteSnapshot & Pick<NoteRecord, 'id'>;

/**
 * The next save of a note can take back what came from the other computer, as when the user has ignored it. That save then
 * travels as an ordinary edit, so here is the last chance to keep the words.
 */
export class ArrivedTexts {
  /** Until the next save of each note. No editor outlives the process, so none of it needs the disk. */
  private readonly byNote = new Map<number, { before: NoteSnapshot; arrived: NoteSnapshot }>();

  constructor(private readonly syncDAO = new SyncDAO()) {}

  noteDownload(before: NoteSnapshot, arrived: Note): void {
    // An editor may have missed several downloads.
    const first = this.byNote.get(arrived.id)?.before ?? before;
    this.byNote.set(arrived.id, { before: first, arrived: pickSnapshot(arrived) });
  }

  /** The downloaded text becomes a version if the save lacks something that it brought. */
  noteSave(saved: Note): void {
    const download = this.byNote.get(saved.id);
    if (!download) return;
    const { before, arrived } = download;
    const isUndone = (field: 'title' | 'tags') =>
      arrived[field] !== before[field] && saved[field] === before[field];
    const isLost = isUndone('title') || isUndone('tags') || lacksPieces(saved, arrived, before);
    if (isLost) this.syncDAO.keepNoteVersion(saved.id, arrived);
    if (isLost || saved.content !== arrived.content) this.byNote.delete(saved.id);
  }
}
