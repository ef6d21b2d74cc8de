/*
 * Shows a day's notes in little room. The first ones written that day become buttons that open the
 * note and take the drag props from drops. The rest, and all that were merely edited, shrink to
 * two counts with a tooltip that spells them out.
 */
import Box from '@mui/material/Box';
import type { PageNote } from '../../../common/types/notes/note';
import { EditIcon } from '../../icons/listIcons';
import { isWhiteboardNote } from '../../utils/whiteboards/whiteboardContent';
import { calendarNoteTitle } from './calendarNoteTitle';
import { type DayNotes, formatTimeHHMM, noteActivityDate } from './noteCalendar';
import type { DayDrops } from './useDayDrops';

const MAX_CHIPS = 2;

interface DayNoteChipsProps {
  readonly notes: DayNotes;
  /**
   * Its chip props are spread first, so the title, class and click set here win over any of the
   * same name.
   */
  readonly drops: DayDrops;
  readonly onOpen: (note: PageNote) => void;
}

/** The first notes that were written on a day, and how many more were written or edited. */
export function DayNoteChips({ notes: { created, edited }, drops, onOpen }: DayNoteChipsProps) {
  // Zero or negative when all fit, which is why it is compared with 0 and not just tested for
  // truth. Five written notes leave 3.
  const more = created.length - MAX_CHIPS;
  // A part that doesn't apply is false and drops out below. With 3 more written and 1 edited the
  // hint reads 还写了 3 篇，这天还改过 1 篇; with neither it is empty and the whole row is left out.
  const hints = [more > 0 && `还写了 ${more} 篇`, edited.length > 0 && `这天还改过 ${edited.length} 篇`];
  const hint = hints.filter(Boolean).join('，');
  return (
    <div className="day-content">
      {created.slice(0, MAX_CHIPS).map((note) => (
        <button
          {...drops.noteChipProps(note)}
          key={note.id}
          type="button"
          className="note-chip"
          title={`${calendarNoteTitle(note)} · ${formatTimeHHMM(noteActivityDate(note))}`}
          data-whiteboard={isWhiteboardNote(note)}
          onClick={() => onOpen(note)}
        >
          {calendarNoteTitle(note)}
        </button>
      ))}
      {hint && (
        <Box title={hint} sx={restSx}>
          {more > 0 && <span>+{more}</span>}
          {edited.length > 0 && (
            <span>
              <EditIcon fontSize="inherit" />
              {edited.length}
            </span>
          )}
        </Box>
      )}
    </div>
  );
}

const restSx = {
  display: 'flex',
  gap: '8px',
  padding: '0 6px',
  fontSize: '11px',
  color: 'text.secondary',
  '& span': { display: 'flex', alignItems: 'center', gap: '2px' },
} as const;
