/*
 * Puts the outline, the matches and the bookmarks of a note into one scrolling box. The query
 * filters headings and bookmarks here, regardless of case, whereas the matches come ready from the
 * store of the search. With an empty query outline and bookmarks are both shown, even when they
 * are empty, and new bookmarks can be set; otherwise a hint appears when all three lists have
 * nothing.
 */
import Box from '@mui/material/Box';
import { useCallback, useMemo } from 'react';
import { useStore } from 'zustand';
import { useBookmarkStore } from '../../store/useBookmarkStore';
import { scrollbarSx } from '../../ui/styles/scrollbars';
import { useLatest } from '../../utils/hooks/useLatest';
import { BookmarkSection } from './BookmarkSection';
import { extractHeadings } from './extractHeadings';
import { jumpToHeading } from './jumps';
import { Hint } from './listParts';
import { OutlineSection } from './OutlineSection';
import { MatchSection } from './search/MatchSection';
import type { NoteSearch } from './search/NoteSearch';

interface NavigatorListsProps {
  readonly noteId: number | null;
  readonly noteContent: string;
  /** Without blanks around it. */
  readonly query: string;
  readonly search: NoteSearch;
  readonly getContainer: () => HTMLElement;
}

/** The headings, the matches and the bookmarks. While something is searched, a list without a find is left out. */
export function NavigatorLists({ noteId, noteContent, query, search, getContainer }: NavigatorListsProps) {
  const wanted = query.toLowerCase();
  const { entries, jump } = useOutline(noteContent, wanted, getContainer);
  const found = useStore(search.store);
  // Filtered outside the selector, which would otherwise return a new array each time and look
  // like a change of the store. An empty query is part of any label, so it keeps them all.
  const bookmarks = useBookmarkStore((state) => state.getBookmarks(noteId)).filter(({ label }) =>
    label.toLowerCase().includes(wanted),
  );
  const showsAll = query === '';
  const isNothingFound = !showsAll && entries.length + found.matches.length + bookmarks.length === 0;

  // The key makes a new list of matches for each query, so that nothing of the last one's state
  // stays.
  return (
    // At the right, the scrollbar's place is room enough.
    <Box sx={{ ...scrollbarSx, minHeight: 0, overflowY: 'auto', padding: '0 0 8px 8px' }}>
      {isNothingFound && <Hint>没有匹配的大纲、书签或正文内容</Hint>}
      {(showsAll || entries.length > 0) && <OutlineSection entries={entries} onJump={jump} />}
      {!showsAll && found.matches.length > 0 && (
        <MatchSection key={query} {...found} onGoTo={(index) => search.goTo(index, { takesFocus: true })} />
      )}
      {(showsAll || bookmarks.length > 0) && (
        <BookmarkSection {...{ noteId, bookmarks, getContainer }} canAdd={showsAll} />
      )}
    </Box>
  );
}

function useOutline(noteContent: string, wanted: string, getContainer: () => HTMLElement) {
  const outline = useMemo(() => extractHeadings(noteContent), [noteContent]);
  // The index is taken before filtering, because `jump` counts in the whole outline: of Day,
  // Night, Day a search for "night" leaves one entry, with index 1.
  const entries = useMemo(
    () =>
      outline
        .map((entry, index) => ({ ...entry, index }))
        .filter(({ text }) => text.toLowerCase().includes(wanted)),
    [outline, wanted],
  );
  // The rows aren't drawn anew for each save.
  const latest = useLatest(outline);
  // The callback stays the same when the outline changes and reads the latest one only at the
  // click.
  const jump = useCallback(
    (index: number) => jumpToHeading(getContainer(), latest.current, index),
    [getContainer],
  );
  return { entries, jump };
}
