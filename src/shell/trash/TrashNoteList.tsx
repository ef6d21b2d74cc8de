/*
 * Loads the trash on mount and lists the notes that match the search field. The field shows the
 * typed text at once, while filtering and rows follow the deferred copy. Titles, texts and tags
 * are searched together.
 */
import Box from '@mui/material/Box';
import { useDeferredValue, useEffect, useMemo, useState } from 'react';
import { seenText } from '../../../common/markdown/acrossMarks';
import { findWholeOrWords } from '../../../common/searchWords';
import { shapeTexts } from '../../../common/shapeTexts';
import type { PageNote } from '../../../common/types/notes/note';
import { useStore } from '../../store/useStore';
import { SearchField } from '../../ui/SearchField';
import { isWhiteboardNote, parseWhiteboardContent } from '../../utils/whiteboards/whiteboardContent';
import { TrashPlaceholder } from './TrashPlaceholder';
import { TrashRows } from './TrashRows';

/** The notes in the trash, the latest deletion first. */
export function TrashNoteList() {
  const notes = useStore((state) => state.trashNotes);
  const isLoaded = useStore((state) => state.trashLoaded);
  useEffect(() => {
    void useStore.getState().loadTrash();
  }, []);

  const [search, setSearch] = useState('');
  const settledSearch = useDeferredValue(search); // A large trash doesn't hold up the keys.
  const matching = useMemo(() => filterNotes(notes, settledSearch), [notes, settledSearch]);

  // Until the trash has loaded nothing is drawn, so that it isn't called empty too early.
  if (notes.length === 0) return isLoaded && <TrashPlaceholder title="回收站是空的" />;
  return (
    <Box sx={{ height: '100%', display: 'flex', flexDirection: 'column' }}>
      <Box sx={{ flex: 'none', padding: '10px 10px 8px' }}>
        <SearchField label="搜索回收站" value={search} onChange={setSearch} />
      </Box>
      {matching.length === 0 ? (
        <TrashPlaceholder title="没有匹配的笔记" />
      ) : (
        <TrashRows notes={matching} search={settledSearch} />
      )}
    </Box>
  );
}

/**
 * A blank search returns the same array. Otherwise a note must match every pattern of the parts
 * that findWholeOrWords passes in.
 */
function filterNotes(notes: readonly PageNote[], search: string): readonly PageNote[] {
  const wanted = search.trim();
  if (wanted === '') return notes;
  // Built once per search, so the callback doesn't parse whiteboards again, however often it runs.
  // Tags carry their '#', so '#家' finds a tag.
  const texts = new Map(
    notes.map((note) => [note, [note.title, wordsOf(note), ...note.tags.map((tag) => `#${tag}`)].join('\n')]),
  );
  return findWholeOrWords(wanted, (parts) => {
    const patterns = parts.map((part) => seenText(part));
    return notes.filter((note) => patterns.every((pattern) => pattern.test(texts.get(note) ?? '')));
  });
}

/**
 * For a whiteboard the search sees the words in its shapes and not the stored data around them.
 */
function wordsOf(note: PageNote): string {
  if (!isWhiteboardNote(note)) return note.content;
  try {
    return shapeTexts(parseWhiteboardContent(note.content).elements);
  } catch {
    return ''; // A damaged one is still found by its title.
  }
}
