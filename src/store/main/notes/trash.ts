/*
 * Moves notes into the trash, out of it and away for good, while keeping lists, selections and
 * link graph in step. Both kinds of deletion go through `remove`, and both kinds of restoring
 * through `restore`; these ask the core first and touch the store only after a good answer, so a
 * refusal leaves the page as it was. The trash is read again after a note has moved into it, and
 * the list of notes after one has come back.
 */
import { errorMessage } from '../../../../common/errorMessage';
import { isRecord } from '../../../../common/isRecord';
import type { PageNote } from '../../../../common/types/notes/note';
import {
  batchDeleteNotesApi,
  batchPermanentDeleteNotesApi,
  batchRestoreNotesApi,
  deleteNoteApi,
  emptyTrashApi,
  getDeletedNotesApi,
  getTrashPolicyApi,
  permanentDeleteNoteApi,
  restoreNoteApi,
  setTrashRetentionApi,
} from '../../../api/notes';
import { saveBeforeDeleting } from '../../saving/pageSaves';
import { attempt } from '../attempt';
import type { Slice } from '../slice';
import { updateLinkGraph } from './linkGraph';
import { keepUnchanged, toPageNote } from './noteList';
import type { NoteState, RemovalOptions, TrashState } from './noteState';
import { pickNextNoteId } from './pickNextNoteId';

type NoteId = PageNote['id'];
type Others = Pick<NoteState, 'notes' | 'selectedNoteId' | 'whiteboardElementCounts' | 'loadNotes'>;

/**
 * `ids` must name the same notes that `send` is about: the page drops exactly these and does not
 * look for ids in the answer.
 */
interface Request {
  readonly failure: string;
  readonly ids: readonly NoteId[];
  readonly send: () => Promise<unknown>;
}

export const createTrash: Slice<TrashState, Others> = (set, get) => {
  const remove = ({ failure, ids, send }: Request, { nextNoteId }: RemovalOptions = {}) =>
    attempt(failure, async () => {
      // Throws on a refusal, so that none of the steps below run and `attempt` gets `failure` to
      // report.
      expectSuccess(await send(), failure);
      // The same update serves a note in the list and one in the trash; where the ids are absent,
      // nothing changes. The selection is chosen from the list as it was before, since the place
      // of the removed note decides its neighbour: with 1, 2, 3 and 2 removed while selected, 3
      // follows.
      set((state) => ({
        ...withoutNotes(state, new Set(ids)),
        ...withoutTrashed(state, new Set(ids)),
        selectedNoteId: pickNextNoteId(state.notes, state.selectedNoteId, ids, nextNoteId),
      }));
      updateLinkGraph((graph) => graph.removeNotes(ids));
      return { success: true } as const;
    });

  const moveToTrash = async (request: Request, options?: RemovalOptions) => {
    // Waits for pending saves before the deletion is sent. Permanent deletion calls `remove`
    // directly and skips this step.
    await saveBeforeDeleting();
    const answer = await remove(request, options);
    // Not awaited, so the caller has its answer before the trash is read. `loadTrash` catches its
    // own failures, so no rejection is left unhandled.
    if (answer.success) void get().loadTrash();
    return answer;
  };

  const restore = ({ failure, ids, send }: Request) =>
    attempt(failure, async () => {
      expectSuccess(await send(), failure);
      set((state) => withoutTrashed(state, new Set(ids)));
      // The restored notes come back into the list by a load, not by hand. `loadNotes` handles its
      // own failure, so the answer is still a success if only this reading fails.
      await get().loadNotes();
      return { success: true } as const;
    });

  return {
    trashNotes: [],
    trashLoaded: false,
    noteTrashOpen: false,
    trashPolicy: null,
    selectedTrashNoteId: null,

    setNoteTrashOpen: (isOpen) => set({ noteTrashOpen: Boolean(isOpen) }),
    setSelectedTrashNoteId: (selectedTrashNoteId) => set({ selectedTrashNoteId }),

    loadTrash: async () => {
      try {
        // The trash can be shown without its policy: a failed policy request becomes null, and the
        // update below then keeps the former one. A failure of the list itself ends in the catch.
        const [answer, policy] = await Promise.all([
          getDeletedNotesApi(),
          getTrashPolicyApi().catch(() => null),
        ]);
        const trashNotes = keepUnchanged(get().trashNotes, answer.notes.map(toPageNote));
        // The selection is checked against the fresh list, so it cannot point to a note that has
        // left the trash in the meantime.
        set(({ trashPolicy, selectedTrashNoteId }) => ({
          trashNotes,
          trashLoaded: true,
          trashPolicy: policy ?? trashPolicy,
          selectedTrashNoteId: trashNotes.some((note) => note.id === selectedTrashNoteId)
            ? selectedTrashNoteId
            : null,
        }));
        return trashNotes;
      } catch (error) {
        console.error('Failed to load trash:', error);
        // Counts as loaded even now, since the flag tells of an attempt. Notes from an earlier
        // load stay in the store, although the answer is empty.
        set({ trashLoaded: true });
        return [];
      }
    },

    deleteNote: (id, options) =>
      moveToTrash({ failure: 'Failed to delete note', ids: [id], send: () => deleteNoteApi(id) }, options),
    batchDeleteNotes: (ids, options) =>
      moveToTrash(
        { failure: 'Failed to batch delete notes', ids, send: () => batchDeleteNotesApi(ids) },
        options,
      ),
    permanentDeleteNote: (id, options) =>
      remove(
        {
          failure: 'Failed to permanently delete note',
          ids: [id],
          send: () => permanentDeleteNoteApi(id),
        },
        options,
      ),
    batchPermanentDeleteNotes: (ids, options) =>
      remove(
        {
          failure: 'Failed to batch permanent delete notes',
          ids,
          send: () => batchPermanentDeleteNotesApi(ids),
        },
        options,
      ),
    restoreNote: (id) =>
      restore({ failure: 'Failed to restore note', ids: [id], send: () => restoreNoteApi(id) }),
    batchRestoreNotes: (ids) =>
      restore({ failure: 'Failed to batch restore notes', ids, send: () => batchRestoreNotesApi(ids) }),

    emptyTrash: () =>
      attempt('Failed to empty trash', async () => {
        // When the core names no ids, the trash is emptied all the same, but nothing is taken out
        // of the link graph.
        const { count, ids = [] } = await emptyTrashApi();
        set({ trashNotes: [], selectedTrashNoteId: null });
        updateLinkGraph((graph) => graph.removeNotes(ids));
        return { success: true, count: count ?? 0 };
      }),
    setTrashRetention: async (days) => {
      try {
        const { policy, purged } = await setTrashRetentionApi(days);
        set({ trashPolicy: policy ?? null });
        // A new retention may delete notes at once; only then is the list out of date and read
        // again.
        if (purged) await get().loadTrash();
        return { success: true, purged: purged ?? 0 };
      } catch (error) {
        // No line in the log: the core refuses what isn't on offer, and says so itself.
        return { success: false, error: errorMessage(error) };
      }
    },
  };
};

/** Deletions are acknowledged; a single note that comes back from the trash is answered itself. */
function expectSuccess(answer: unknown, failure: string): void {
  // Three answers pass: `true`, a record with `success: true`, and a record with an id that is not
  // empty or 0. So `{ success: false, error }` throws.
  const isDone = answer === true || (isRecord(answer) && (answer.success === true || Boolean(answer.id)));
  if (!isDone) throw new Error(failure);
}

function withoutNotes(
  { notes, whiteboardElementCounts }: Others,
  removed: ReadonlySet<NoteId>,
): Pick<Others, 'notes' | 'whiteboardElementCounts'> {
  // Object keys are text while the set holds numbers: '2' has to become 2 to be found.
  const counts = Object.entries(whiteboardElementCounts).filter(([id]) => !removed.has(Number(id)));
  return { notes: without(notes, removed), whiteboardElementCounts: Object.fromEntries(counts) };
}

function withoutTrashed(
  { trashNotes, selectedTrashNoteId }: TrashState,
  removed: ReadonlySet<NoteId>,
): Pick<TrashState, 'trashNotes' | 'selectedTrashNoteId'> {
  const isRemoved = selectedTrashNoteId !== null && removed.has(selectedTrashNoteId);
  return {
    trashNotes: without(trashNotes, removed),
    selectedTrashNoteId: isRemoved ? null : selectedTrashNoteId,
  };
}

function without(notes: readonly PageNote[], removed: ReadonlySet<NoteId>): readonly PageNote[] {
  const left = notes.filter((note) => !removed.has(note.id));
  // Gives back the very same array when nothing was removed, so whoever compares by identity sees
  // no change.
  return left.length < notes.length ? left : notes;
}
