import { create } from 'zustand';
import {
  EMPTY_LINK_INDEX,
  type LinkedNote,
  type LinkIndex,
  type NoteId,
  rebuildLinkIndex,
  withNotes,
  withoutNotes,
} from '../utils/links/linkIndex';

export interface LinkGraph extends LinkIndex {
  readonly indexNote: (note: LinkedNote) => void;
  readonly removeNote: (id: NoteId) => void;
  /** Many at once, for one publication. */
  readonly indexNotes: (notes: readonly LinkedNote[]) => void;
  readonly removeNotes: (ids: readonly NoteId[]) => void;
  readonly rebuildFromNotes: (notes: readonly LinkedNote[]) => void;
  /** The notes that link to a title, however it is written. */
  readonly getBacklinkIds: (title: string) => NoteId[];
  /** The titles that a note links to, as it writes them. */
  readonly getOutgoingTargets: (noteId: NoteId) => string[];
}

/** The wiki links between all notes, in memory only. Screens read it; the note actions keep it up to date. */
export const useLinkGraphStore = create<LinkGraph>()((set, get) => {
  const publish = (index: LinkIndex) => {
    const graph = get();
    const isChanged =
      index.outgoing !== graph.outgoing ||
      index.incoming !== graph.incoming ||
      index.outgoingDisplay !== graph.outgoingDisplay ||
      index.titleById !== graph.titleById;
    if (isChanged) set(index);
  };
  const indexNotes = (notes: readonly LinkedNote[]) => publish(withNotes(get(), notes));
  const removeNotes = (ids: readonly NoteId[]) => publish(withoutNotes(get(), ids));

  return {
    ...EMPTY_LINK_INDEX,
    indexNote: (note) => indexNotes([note]),
    removeNote: (id) => removeNotes([id]),
    indexNotes,
    removeNotes,
    rebuildFromNotes: (notes) => publish(rebuildLinkIndex(get(), Array.isArray(notes) ? notes : [])),
    getBacklinkIds: (title) => [...(get().incoming.get(title?.toLowerCase()) ?? [])],
    getOutgoingTargets: (noteId) => [...(get().outgoingDisplay.get(noteId)?.values() ?? [])],
  };
});
