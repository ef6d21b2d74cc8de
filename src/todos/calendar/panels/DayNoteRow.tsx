/*
 * Draws one note of a day as a button that opens it. The narrow left column holds the time, or an
 * edit icon for a note written on another day, and the right one holds a title over a line of
 * description. Both lines are worked out from the note at each draw, with its cached preview
 * standing in where there is no title, so the row keeps no state.
 */
import Box from '@mui/material/Box';
import ButtonBase from '@mui/material/ButtonBase';
import Typography from '@mui/material/Typography';
import { format } from 'date-fns';
import { startOfText } from '../../../../common/cutText';
import type { PageNote } from '../../../../common/types/notes/note';
import { ZezarWhiteboardIcon } from '../../../icons/appIcons';
import { EditIcon } from '../../../icons/listIcons';
import { openNote } from '../../../markdown/links/openNote';
import { cachedNotePreview } from '../../../utils/previews/cachedNotePreview';
import { isWhiteboardNote } from '../../../utils/whiteboards/whiteboardContent';
import { WHITEBOARD_TINT } from '../chipStyles';
import { formatTimeHHMM, noteActivityDate } from '../noteCalendar';

interface DayNoteRowProps {
  readonly note: PageNote;
  /** It was written on another day. */
  readonly isEdited: boolean;
}

export function DayNoteRow({ note, isEdited }: DayNoteRowProps) {
  // It can be missing: an edited row without it shows the description instead of the day of
  // writing, because `format` needs a date.
  const written = noteActivityDate(note);
  return (
    <ButtonBase onClick={() => openNote(note.sync_id)} sx={rowSx}>
      <Box
        sx={{ flex: 'none', width: '38px', fontSize: '12px', lineHeight: '21px', color: 'text.secondary' }}
      >
        {isEdited ? <EditIcon sx={{ fontSize: '15px', verticalAlign: 'middle' }} /> : formatTimeHHMM(written)}
      </Box>
      <Box sx={{ minWidth: 0 }}>
        <Typography noWrap sx={{ fontSize: '14px', fontWeight: 550 }}>
          {isWhiteboardNote(note) && <ZezarWhiteboardIcon sx={markSx} />}
          {calendarNoteTitle(note)}
        </Typography>
        <Typography noWrap sx={{ fontSize: '12px', color: 'text.secondary' }}>
          {isEdited && written ? `写于 ${format(written, 'M月d日')}` : describe(note)}
        </Typography>
      </Box>
    </ButtonBase>
  );
}

/** A row has more room than a chip of the month. */
function calendarNoteTitle(note: PageNote): string {
  // A title of spaces alone counts as none.
  const title = note.title.trim();
  if (title) return title;
  // A whiteboard gets a fixed name and its preview is not asked for. Other notes show the
  // beginning of their text, and an empty beginning falls through `||` to the placeholder.
  return isWhiteboardNote(note) ? '未命名画布' : beginningOf(note, 24) || '未命名笔记';
}

function describe(note: PageNote): string {
  return isWhiteboardNote(note) ? '画布' : beginningOf(note, 60) || '空白笔记';
}

function beginningOf(note: PageNote, length: number): string {
  const preview = cachedNotePreview(note);
  // A preview without a `text` field gives an empty string, so that the fallbacks of both callers
  // apply.
  return 'text' in preview ? startOfText(preview.text, length) : '';
}

const rowSx = {
  alignItems: 'flex-start',
  justifyContent: 'flex-start',
  gap: '4px',
  width: '100%',
  height: '100%',
  padding: '7px 8px',
  borderRadius: '10px',
  textAlign: 'left',
  '&:hover': { backgroundColor: 'action.hover' },
} as const;

const markSx = {
  marginRight: '4px',
  fontSize: '15px',
  verticalAlign: '-2px',
  color: WHITEBOARD_TINT,
} as const;
