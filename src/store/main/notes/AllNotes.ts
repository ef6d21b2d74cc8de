import { Errands } from '../../../../common/Errands';
import type { NoteList, PageNote } from '../../../../common/types/notes/note';
import { ALL_NOTES, getAllNotesApi, getSomeNotesApi } from '../../../api/notes';
import { toPageNote } from './noteList';

type Notes = readonly PageNote[];
type Listed = NonNullable<NoteList['listed']>;

/**
 * Every note outside the trash, in any window and whatever its list shows. Cheap to ask again. Components have
 * `useAllNotes`. The first time takes a while with many notes: `showFirst` then gets the first of the list, each of them
 * whole.
 */
export function readAllNotes(showFirst?: (notes: Notes) => void): Promise<Notes> {
  return allNotes.fetch(showFirst);
}

/** More than a window shows at first. */
const FIRST_NOTES = 100;
const IDS_AT_ONCE = 1000;

/** All notes as the core has them. After the first time it sends only those that have changed. */
export class AllNotes {
  private known = new Map<PageNote['id'], { readonly revision: number; readonly note: PageNote }>();
  /** One after the other: who comes second finds the notes there. */
  private readonly filling = new Errands();

  async fetch(showFirst?: (notes: Notes) => void): Promise<Notes> {
    const records = this.known.size === 0 ? FIRST_NOTES : 0;
    const { notes: sent, listed } = await getAllNotesApi({ limit: ALL_NOTES, records });
    const first = sent.map(toPageNote);
    if (!listed) return first;
    const revisions = new Map(listed);
    for (const note of first) this.known.set(note.id, { revision: revisions.get(note.id) ?? 0, note });
    if (this.findUnknown(listed).length > 0) {
      // Somebody else may have asked for them before.
      const there = listed.filter(([id, revision]) => this.known.get(id)?.revision === revision);
      if (there.length > 0) showFirst?.(this.pick(there));
      await this.filling.run(() => this.fill(listed));
      // Some may have been written since, and the answer must be as new as if it had come at once.
      return this.fetch();
    }
    for (const id of this.known.keys()) if (!revisions.has(id)) this.known.delete(id);
    return this.pick(listed);
  }

  private pick(listed: Listed): Notes {
    return listed.map(([id]) => this.known.get(id)?.note).filter((note) => note !== undefined);
  }

  /** In small answers, so that neither the core nor the page stands still. */
  private async fill(listed: Listed): Promise<void> {
    let unknown = this.findUnknown(listed);
    while (unknown.length > 0) {
      const some = await getSomeNotesApi(unknown.slice(0, IDS_AT_ONCE).map(([id]) => id));
      if (some.length === 0) throw new Error('The core has sent none of the notes');
      for (const [at, [id, revision]] of unknown.slice(0, some.length).entries()) {
        const note = some[at];
        // It may be newer than its revision here: then the next list shows another one.
        if (note) this.known.set(id, { revision, note: toPageNote(note) });
      }
      unknown = unknown.slice(some.length);
    }
  }

  private findUnknown(listed: Listed): Listed {
    return listed.filter(([id, revision]) => this.known.get(id)?.revision !== revision);
  }
}

const allNotes = new AllNotes();
