/*
 * Keeps title, tags and annotation state in one map keyed by note id, and spreads the entry of the
 * shown note into the answer. A suggestion that arrives after a switch lands under its own note's
 * id.
 */
import { useState } from 'react';
import type { AnnotationState } from './NoteAnnotator';
import { useAIAutoAnnotate } from './useAIAutoAnnotate';

interface NoteSuggestions {
  readonly title?: string;
  readonly tags?: readonly string[];
  readonly state?: AnnotationState;
}

export interface AiSuggestions extends NoteSuggestions {
  readonly change: (changed: NoteSuggestions) => void;
}

/** What the AI has suggested for the shown note. That of the others is kept for their return. */
export function useAiSuggestions(noteId: number | null): AiSuggestions {
  const [byNote, setByNote] = useState<ReadonlyMap<number | null, NoteSuggestions>>(new Map());
  // Builds on the latest map, so quick reports do not overwrite each other: a title, then tags,
  // leaves both.
  const change = (id: number | null, changed: NoteSuggestions) =>
    setByNote((known) => new Map(known).set(id, { ...known.get(id), ...changed }));

  useAIAutoAnnotate({
    selectedNoteId: noteId,
    onSuggestTitle: (id, title) => change(id, { title }),
    onSuggestTags: (id, tags) => change(id, { tags }),
    onStateChange: (id, state) => change(id, { state }),
  });
  return { ...byNote.get(noteId), change: (changed) => change(noteId, changed) };
}
