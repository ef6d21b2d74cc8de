/*
 * Computes the backlinks of a search and hands them to the shared list, computing them again only
 * when it gets another search object.
 */
import { useMemo } from 'react';
import { ReferringNoteList } from './ReferringNoteList';
import { listBacklinks, type ReferenceSearch } from './referringNotes';

interface BacklinksPanelProps {
  readonly search: ReferenceSearch;
  readonly onSelect: (noteId: number) => void;
}

/** The notes that link to a note. */
export function BacklinksPanel({ search, onSelect }: BacklinksPanelProps) {
  const notes = useMemo(() => listBacklinks(search), [search]);
  return <ReferringNoteList caption="反向链接" notes={notes} onSelect={onSelect} />;
}
