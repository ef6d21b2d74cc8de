import { create } from 'zustand';
import type { PageNote } from '../../common/types/notes/note';
import { clamp } from '../utils/clamp';

type NoteId = PageNote['id'];

export interface RecentNote {
  readonly id: NoteId;
  /** The first visit, in milliseconds. */
  readonly openedAt: number;
  readonly pinned: boolean;
  /** 0 at the top, 1 at the end. */
  readonly scrollPercent: number;
}

interface RecentNotesStore {
  /** In the order of the first visits. */
  readonly recents: readonly RecentNote[];
  visit(id: NoteId | null): void;
  togglePin(id: NoteId): void;
  remove(id: NoteId): void;
  /** Pinned notes stay, here and below. */
  closeAbove(id: NoteId): void;
  closeBelow(id: NoteId): void;
  closeOthers(id: NoteId): void;
  setScrollPercent(id: NoteId | null, fraction: number): void;
  /** Keeps only the notes that still exist. */
  cleanup(ids: readonly NoteId[]): void;
}

/** Smaller moves aren't worth an update of everybody who looks. */
export const SCROLL_STEP = 0.005;

/** The notes that were opened in this window since its start. */
export const useRecentNotesStore = create<RecentNotesStore>()((set) => {
  const change = (update: (recents: readonly RecentNote[]) => readonly RecentNote[]) =>
    set((state) => {
      const recents = update(state.recents);
      return recents === state.recents ? state : { recents };
    });

  /** Closes what isn't pinned among those that `isAffected` names, given their distance from the note. */
  const close = (id: NoteId, isAffected: (distance: number) => boolean) =>
    change((recents) => {
      const position = recents.findIndex((note) => note.id === id);
      if (position === -1) return recents;
      return keep(recents, (note, at) => note.pinned || !isAffected(at - position));
    });

  return {
    recents: [],
    visit: (id) =>
      change((recents) => {
        if (!id || recents.some((note) => note.id === id)) return recents;
        return [...recents, { id, openedAt: Date.now(), pinned: false, scrollPercent: 0 }];
      }),
    togglePin: (id) =>
      change((recents) => replace(recents, id, (note) => ({ ...note, pinned: !note.pinned }))),
    remove: (id) => change((recents) => keep(recents, (note) => note.id !== id)),
    closeAbove: (id) => close(id, (distance) => distance < 0),
    closeBelow: (id) => close(id, (distance) => distance > 0),
    closeOthers: (id) => close(id, (distance) => distance !== 0),
    setScrollPercent: (id, fraction) => {
      const scrollPercent = clamp(fraction, 0, 1);
      change((recents) =>
        replace(recents, id, (note) =>
          Math.abs(note.scrollPercent - scrollPercent) >= SCROLL_STEP ? { ...note, scrollPercent } : note,
        ),
      );
    },
    cleanup: (ids) => change((recents) => keep(recents, (note) => ids.includes(note.id))),
  };
});

/** Answers the very list when nothing is dropped. */
function keep(
  recents: readonly RecentNote[],
  isKept: (note: RecentNote, at: number) => boolean,
): readonly RecentNote[] {
  const kept = recents.filter(isKept);
  return kept.length === recents.length ? recents : kept;
}

/** Answers the very list when the note stays as it is. */
function replace(
  recents: readonly RecentNote[],
  id: NoteId | null,
  update: (note: RecentNote) => RecentNote,
): readonly RecentNote[] {
  const position = recents.findIndex((note) => note.id === id);
  const note = recents[position];
  if (!note) return recents;
  const updated = update(note);
  return updated === note ? recents : recents.with(position, updated);
}
