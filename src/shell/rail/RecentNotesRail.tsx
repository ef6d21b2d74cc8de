/*
 * Draws the recently opened notes below a short line, or nothing when there are none. The store's
 * recents carry the id, the pin and the reading position, and joinRecentNotes pairs them with the
 * notes that the page holds. Each button reports a right click to openNoteMenu, which places the
 * menu beside the button. Outside the notes view the strip is dimmed but still takes clicks.
 */
import Box from '@mui/material/Box';
import { useCallback, useMemo } from 'react';
import type { PageNote } from '../../../common/types/notes/note';
import { useRecentNotesStore } from '../../store/useRecentNotesStore';
import { useStore } from '../../store/useStore';
import { ItemContextMenu } from '../../ui/menus/ItemContextMenu';
import { useContextMenu } from '../../ui/menus/useContextMenu';
import { useLatest } from '../../utils/hooks/useLatest';
import { selectVisibleNoteId } from '../../utils/pageLocation';
import { RailLine } from './RailLine';
import { RecentNoteButton } from './RecentNoteButton';
import { recentNoteItems } from './recentNoteItems';
import { joinRecentNotes } from './recentNotes';

/** The notes that were opened since the start, for a quick return. */
export function RecentNotesRail() {
  const recents = useRecentNotesStore((state) => state.recents);
  const notes = useStore((state) => state.notes);
  const notesById = useMemo(() => new Map(notes.map((note) => [note.id, note])), [notes]);
  const entries = joinRecentNotes(recents, notesById);
  // Lets openNoteMenu stay the same function and still read the current entries when a menu opens.
  const latest = useLatest(entries);

  const visibleNoteId = useStore(selectVisibleNoteId);
  const isElsewhere = useStore((state) => state.currentView !== 'notes');
  const [menu, openMenu] = useContextMenu();
  const openNoteMenu = useCallback(
    (noteId: PageNote['id'], button: Element) => {
      const { right, top } = button.getBoundingClientRect();
      openMenu({ x: right + 6, y: top }, recentNoteItems(latest.current, noteId));
    },
    [openMenu],
  );

  // Must stay below the hooks, as React needs the same hooks to be called on each render.
  if (entries.length === 0) return null;
  return (
    <Box sx={[railSx(entries.length), { opacity: isElsewhere ? 0.55 : 1 }]}>
      <Box sx={{ padding: '8px 0' }}>
        <RailLine width={20} />
      </Box>
      {entries.map(({ note, pinned, scrollPercent }) => (
        <RecentNoteButton
          key={note.id}
          note={note}
          pinned={pinned}
          scrollPercent={scrollPercent}
          active={note.id === visibleNoteId}
          onMenu={openNoteMenu}
        />
      ))}
      <ItemContextMenu {...menu} />
    </Box>
  );
}

/** The first three stay in sight, however many views stand above them. */
function railSx(count: number) {
  // The least height is 17px for the line with its padding (8 + 1 + 8) and 38px for each button
  // with its gap (36 + 2): one note gives 55px, three or more give 131px. When the notes need more
  // room than there is, the strip scrolls.
  return {
    flex: '1 1 0',
    minHeight: `${17 + 38 * Math.min(count, 3)}px`,
    width: '100%',
    display: 'flex',
    flexDirection: 'column',
    alignItems: 'center',
    gap: '2px',
    overflowY: 'auto',
    scrollbarWidth: 'none',
    transition: 'opacity 160ms ease',
  } as const;
}
