/*
 * Lists the notes of one day in two groups, written and edited, below a head with their counts.
 * The day is looked up in the shared note index, and the two groups are flattened into one list of
 * captions and rows. A virtualizer then renders only the lines near the visible part, each placed
 * by its computed offset.
 */
import Box from '@mui/material/Box';
import Chip from '@mui/material/Chip';
import { useVirtualizer } from '@tanstack/react-virtual';
import { useRef } from 'react';
import { localDay } from '../../../../common/dueDay';
import type { PageNote } from '../../../../common/types/notes/note';
import { ZezarNoteIcon } from '../../../icons/appIcons';
import { EditIcon } from '../../../icons/listIcons';
import { EmptyNotice } from '../../../ui/lists/ListNotice';
import { thinScrollbarSx } from '../../../ui/styles/scrollbars';
import { type DayNotes, NO_DAY_NOTES } from '../noteCalendar';
import { useNoteDayIndex } from '../useNoteDayIndex';
import { DayNoteRow } from './DayNoteRow';
import { DayPanelHead } from './DayPanelHead';

/**
 * Both heights are fixed and not measured. A caption or row that grows has to have its number
 * changed here, or it will overlap the next line.
 */
const CAPTION_HEIGHT = 34;
const ROW_HEIGHT = 54;

/** The notes that were written and edited on the day that is selected in the calendar, or else today. */
export function CalendarDayNotesPanel({ selectedDate }: { readonly selectedDate: Date | null }) {
  const day = selectedDate ?? new Date();
  // The fallback doubles as the sign of an empty day below, where it is compared by identity. This
  // works because the index holds no day without notes.
  const notes = useNoteDayIndex().get(localDay(day)) ?? NO_DAY_NOTES;
  // The key remounts the list for another day, so that it starts at the top again and does not
  // keep the old scroll position.
  return (
    <Box sx={{ display: 'flex', flexDirection: 'column', height: '100%' }}>
      <DayPanelHead day={day}>
        <Chip size="small" color="primary" icon={<ZezarNoteIcon />} label={`写了 ${notes.created.length}`} />
        <Chip size="small" icon={<EditIcon />} label={`改过 ${notes.edited.length}`} />
      </DayPanelHead>
      <Box sx={{ position: 'relative', flex: 1, minHeight: 0 }}>
        {notes === NO_DAY_NOTES ? (
          <EmptyNotice
            icon={<ZezarNoteIcon fontSize="inherit" />}
            title="这天没有写笔记"
            hint="把日历里的笔记拖到这一天，可以修改它的创建日期"
          />
        ) : (
          <NoteLines key={localDay(day)} {...notes} />
        )}
      </Box>
    </Box>
  );
}

/**
 * A string is a caption, an object is a note. The checks with typeof below rely on this.
 */
type Line = string | { readonly note: PageNote; readonly isEdited: boolean };

/** Only those in sight: after an import, one day holds thousands. */
function NoteLines({ created, edited }: DayNotes) {
  const lines = [...listUnder('这天写的', created, false), ...listUnder('这天改过的', edited, true)];
  const scroller = useRef<HTMLDivElement>(null);
  const virtualizer = useVirtualizer({
    count: lines.length,
    getScrollElement: () => scroller.current,
    // Captions go by their text, which differs between the two groups. Notes go by their position
    // in the list.
    getItemKey: (at) => (typeof lines[at] === 'string' ? lines[at] : at),
    // Two written notes and one edited note make five lines: 34 + 2 * 54 + 34 + 54 = 230px in
    // total.
    estimateSize: (at) => (typeof lines[at] === 'string' ? CAPTION_HEIGHT : ROW_HEIGHT),
    overscan: 8,
  });
  return (
    <Box ref={scroller} sx={{ ...thinScrollbarSx, height: '100%', paddingLeft: '6px' }}>
      <div style={{ position: 'relative', height: virtualizer.getTotalSize() }}>
        {virtualizer.getVirtualItems().map(({ key, index, start, size }) => {
          // The empty caption covers an index for which there is no line.
          const line = lines[index] ?? '';
          return (
            <div key={key} style={{ position: 'absolute', top: start, width: '100%', height: size }}>
              {typeof line === 'string' ? <Box sx={captionSx}>{line}</Box> : <DayNoteRow {...line} />}
            </div>
          );
        })}
      </div>
    </Box>
  );
}

/**
 * An empty group gives no lines at all, so it has no caption either.
 */
function listUnder(caption: string, notes: readonly PageNote[], isEdited: boolean): readonly Line[] {
  return notes.length > 0
    ? [`${caption} · ${notes.length}`, ...notes.map((note) => ({ note, isEdited }))]
    : [];
}

const captionSx = {
  padding: '12px 8px 0',
  fontSize: '12px',
  fontWeight: 600,
  color: 'text.secondary',
} as const;
