import { useMemo } from 'react';
import type { PageNote } from '../../../common/types/notes/note';
import { findLinkingIds } from '../../utils/links/linkIndex';
import type { ReferenceSearch } from './referringNotes';

/** Does without the page's index of links, which is empty in a note window. */
export function useReferenceSearch({ id, title }: PageNote, notes: readonly PageNote[]): ReferenceSearch {
  return useMemo(
    () => ({ noteTitle: title, currentNoteId: id, notes, linkingIds: findLinkingIds(notes, title) }),
    [id, title, notes],
  );
}
