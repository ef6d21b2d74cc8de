/*
 * Shows one note for reading inside the calendar's dialog frame, with its times, its tags and a
 * button that opens it in the editor. Whether the note is a whiteboard decides the label, its tint
 * and which of two previews is rendered. Both previews are loaded lazily, each under its own
 * Suspense, so the title, times and tags show while a preview is still on its way.
 */
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Chip from '@mui/material/Chip';
import { alpha } from '@mui/material/styles';
import Tooltip from '@mui/material/Tooltip';
import { Suspense } from 'react';
import type { PageNote } from '../../../../common/types/notes/note';
import type { StoredTime } from '../../../../common/types/stored';
import { openNote } from '../../../markdown/links/openNote';
import { LazyMarkdownPreview } from '../../../markdown/preview/LazyMarkdownPreview';
import { lazily } from '../../../utils/lazily';
import { parseStoredTime } from '../../../utils/time/storedTimes';
import { isWhiteboardNote } from '../../../utils/whiteboards/whiteboardContent';
import { calendarNoteTitle } from '../calendarNoteTitle';
import { NOTE_TINT, WHITEBOARD_TINT } from '../chipStyles';
import { CalendarDialog } from './CalendarDialog';
import { TagChips } from './TagChips';

/**
 * Imported only when a whiteboard is first shown, which spares other notes the drawing code. The
 * second argument names the export to use.
 */
const WhiteboardPreview = lazily(() => import('./WhiteboardPreview'), 'WhiteboardPreview');

interface NotePreviewDialogProps {
  readonly note: PageNote;
  readonly onClose: () => void;
}

/** A note for reading, with the way to its editor. */
export function NotePreviewDialog({ note, onClose }: NotePreviewDialogProps) {
  const isWhiteboard = isWhiteboardNote(note);
  // Opens by sync_id, not by id, and does not wait for the editor: the dialog closes at once.
  const edit = () => {
    void openNote(note.sync_id);
    onClose();
  };
  const tools = (
    <>
      <Chip
        size="small"
        label={isWhiteboard ? '画布笔记' : 'Markdown'}
        sx={{ backgroundColor: alpha(isWhiteboard ? WHITEBOARD_TINT : NOTE_TINT, 0.16) }}
      />
      <Tooltip title="在编辑器中打开">
        <Button size="small" variant="outlined" onClick={edit} sx={{ marginLeft: '10px' }}>
          在编辑器中打开
        </Button>
      </Tooltip>
    </>
  );
  // The board needs a definite height because it fills its box. In a window 800px high that is 640
  // - 200 = 440px, and from 875px on it stays at 500px. A text of nothing but blanks is replaced
  // by a placeholder, while any other text is passed on untrimmed.
  return (
    <CalendarDialog title={calendarNoteTitle(note)} tools={tools} onClose={onClose}>
      <Box
        sx={{ display: 'flex', flexWrap: 'wrap', gap: '0 20px', fontSize: '12px', color: 'text.secondary' }}
      >
        <span>创建时间: {formatMoment(note.created_at)}</span>
        <span>更新时间: {formatMoment(note.updated_at)}</span>
      </Box>
      <TagChips tags={note.tags} />
      {isWhiteboard ? (
        <Box sx={{ flex: 'none', height: 'min(500px, 80vh - 200px)', marginTop: '12px' }}>
          <Suspense>
            <WhiteboardPreview content={note.content} />
          </Suspense>
        </Box>
      ) : (
        <Suspense>
          <LazyMarkdownPreview content={note.content.trim() ? note.content : '(空笔记)'} sx={textSx} />
        </Suspense>
      )}
    </CalendarDialog>
  );
}

/**
 * A time that is missing or can't be read is shown as 未知.
 */
function formatMoment(time: StoredTime | null): string {
  return parseStoredTime(time)?.toLocaleString('zh-CN') ?? '未知';
}

/**
 * Lets the preview be as high as its text, up to 60vh, and its blocks as wide as the dialog.
 */
const textSx = {
  height: 'auto',
  minHeight: 0,
  maxHeight: '60vh',
  marginTop: '12px',
  padding: 0,
  '& > *': { maxWidth: 'none' },
} as const;
