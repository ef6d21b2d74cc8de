/*
 * Starts a 1500 ms timer for the previous note when the selected id changes, and annotates that
 * note when it fires. Coming back sooner clears the timer, so a brief detour from a note costs
 * nothing.
 */
import { useEffect, useRef, useState } from 'react';
import { useLatest } from '../../utils/hooks/useLatest';
import { type AnnotationListeners, NoteAnnotator } from './NoteAnnotator';

interface AutoAnnotateInput extends AnnotationListeners {
  readonly selectedNoteId: number | null;
}

const LEFT_FOR_GOOD_MS = 1500;

/** Has a note annotated shortly after the user has left it. */
export function useAIAutoAnnotate({ selectedNoteId, ...listeners }: AutoAnnotateInput): void {
  const newest = useLatest(listeners);
  // One annotator lives through all renders and reads the newest listeners through the ref.
  const [annotator] = useState(() => new NoteAnnotator(() => newest.current));

  const shownId = useRef(selectedNoteId);
  useEffect(() => {
    const leftId = shownId.current;
    shownId.current = selectedNoteId;
    if (leftId === null || leftId === selectedNoteId) return undefined;
    const timer = setTimeout(() => annotator.annotate(leftId), LEFT_FOR_GOOD_MS);
    return () => clearTimeout(timer);
  }, [annotator, selectedNoteId]);
}
