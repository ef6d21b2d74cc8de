import type { NoteRecord, PageNote } from '../../../../common/types/notes/note';
import { afterPress } from '../../../utils/dom/afterPress';
import { gatherCalls } from '../../../utils/time/gatherCalls';
import type { NoteState } from './noteState';

type NoteId = PageNote['id'];
type Notes = NoteState['notes'];

/** The answer to a deletion of this page's own comes right behind the event, and takes the note out of the list. */
const OWN_ANSWER_MS = 1000;

interface WaitingNote {
  readonly note: NoteRecord;
  readonly isNew: boolean;
  /** What the page held when it heard of the note. */
  readonly held: Notes;
}

/** Takes in what the core tells of single notes. A burst, as of an import, makes few changes of the store. */
export class NoteEvents {
  private readonly waiting = new Map<NoteId, WaitingNote>();
  private readonly takeInSoon = gatherCalls(() => void afterPress(() => this.takeIn()));

  constructor(
    private readonly getStore: () => Pick<NoteState, 'notes' | 'upsertNotesFromMain' | 'loadNotes'>,
  ) {}

  readonly created = (note: NoteRecord): void => this.add(note, true);
  /** Only for a note that the page holds. */
  readonly updated = (note: NoteRecord): void => this.add(note, false);

  readonly deleted = ({ id }: Pick<NoteRecord, 'id'>): void => {
    this.waiting.delete(id);
    setTimeout(() => {
      const { notes, loadNotes } = this.getStore();
      if (findIn(notes, id)) void loadNotes();
    }, OWN_ANSWER_MS);
  };

  /** All that waits, at once. */
  takeIn(): void {
    const { notes, upsertNotesFromMain } = this.getStore();
    const news = [...this.waiting.values()].filter(({ note, isNew, held }) => {
      const present = findIn(notes, note.id);
      // The core answers in order: what the page has learnt of the note since, by a save or a load, is newer.
      return present === findIn(held, note.id) && (isNew || present !== undefined);
    });
    this.waiting.clear();
    upsertNotesFromMain(news.map(({ note }) => note).reverse());
  }

  readonly end = (): void => {
    this.takeInSoon.cancel();
    this.takeIn();
  };

  private add(note: NoteRecord, isNew: boolean): void {
    if (!note?.id) return;
    const earlier = this.waiting.get(note.id);
    this.waiting.set(note.id, { note, isNew: isNew || earlier?.isNew === true, held: this.getStore().notes });
    this.takeInSoon();
  }
}

const indexes = new WeakMap<Notes, ReadonlyMap<NoteId, PageNote>>();

function findIn(notes: Notes, id: NoteId): PageNote | undefined {
  const index = indexes.get(notes) ?? new Map(notes.map((note) => [note.id, note]));
  indexes.set(notes, index);
  return index.get(id);
}
