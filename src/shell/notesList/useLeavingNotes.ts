import { useLayoutEffect, useRef, useState } from 'react';
import type { PageNote } from '../../../common/types/notes/note';
import { prefersReducedMotion } from '../../utils/dom/prefersReducedMotion';
import { ROW_EXIT_MS } from './ListItemTransition';

interface ShownNote {
  readonly note: PageNote;
  readonly isPresent: boolean;
}

interface LeavingNote {
  readonly note: PageNote;
  /** The note that stood before it and is left. */
  readonly previous: PageNote['id'] | undefined;
}

/** A row must have folded away before it is taken out, and its first frame can be late. */
const LEAVING_MS = ROW_EXIT_MS + 30;

/** The drawn notes, and those that have just left the list, where they stood. */
export function useLeavingNotes(
  notes: readonly PageNote[],
  drawn: readonly PageNote[],
): readonly ShownNote[] {
  const [leaving, setLeaving] = useState<readonly LeavingNote[]>([]);
  const last = useRef({ notes, drawn });

  // Before the browser paints: nobody sees the list without them.
  useLayoutEffect(() => {
    const before = last.current;
    last.current = { notes, drawn };
    if (before.notes === notes || prefersReducedMotion()) return;
    const gone = findGone(before.drawn, notes);
    if (gone.length === 0) return;
    setLeaving((others) => [...others, ...gone]);
    setTimeout(() => setLeaving((all) => all.filter((entry) => !gone.includes(entry))), LEAVING_MS);
  });

  if (leaving.length === 0) return drawn.map((note) => ({ note, isPresent: true }));
  const drawnIds = new Set(drawn.map(({ id }) => id));
  const leavingAfter = (id: PageNote['id'] | undefined) =>
    leaving
      .filter(({ note, previous }) => previous === id && !drawnIds.has(note.id))
      .map(({ note }) => ({ note, isPresent: false }));
  return [
    ...leavingAfter(undefined),
    ...drawn.flatMap((note) => [{ note, isPresent: true }, ...leavingAfter(note.id)]),
  ];
}

function findGone(drawn: readonly PageNote[], notes: readonly PageNote[]): readonly LeavingNote[] {
  const left = new Set(notes.map(({ id }) => id));
  const gone: LeavingNote[] = [];
  let previous: PageNote['id'] | undefined;
  for (const note of drawn) {
    if (left.has(note.id)) previous = note.id;
    else gone.push({ note, previous });
  }
  return gone;
}
