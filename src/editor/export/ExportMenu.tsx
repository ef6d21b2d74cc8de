import ListItemText from '@mui/material/ListItemText';
import Menu from '@mui/material/Menu';
import MenuItem from '@mui/material/MenuItem';
import { EXPORT_FORMATS, type ExportFormat } from '../../../common/types/notes/noteDocument';
import type { LongWorkEnding } from '../../../common/types/system/longWork';
import { runLongWork, useIsRunning } from '../../store/longWork';
import { keepEvents } from '../../utils/dom/keepEvents';
import type { NoteEditing } from '../note/NoteEditing';
import { UNTITLED } from './buildExportHtml';
import { describeExport } from './describeExport';
import { exportNoteDocument } from './exportNoteDocument';

interface ExportMenuProps {
  /** The menu opens beneath it. None while it is closed. */
  readonly anchorEl: HTMLElement | null;
  readonly onClose: () => void;
  readonly editing: NoteEditing;
}

const CHOICES = Object.keys(EXPORT_FORMATS) as readonly ExportFormat[];

/** Writes the note to a file. */
export function ExportMenu({ anchorEl, onClose, editing }: ExportMenuProps) {
  const isRunning = useIsRunning('export');
  const run = (format: ExportFormat) => {
    onClose();
    void runLongWork('export', () => exportShownNote(editing, format), { inCorner: true });
  };
  return (
    <Menu {...keepEvents} anchorEl={anchorEl} open={anchorEl !== null} onClose={onClose}>
      {CHOICES.map((format) => (
        <MenuItem key={format} disabled={isRunning} onClick={() => run(format)}>
          <ListItemText
            primary={EXPORT_FORMATS[format].label}
            secondary={EXPORT_FORMATS[format].hint}
            slotProps={{ primary: { sx: { fontWeight: 400 } } }}
          />
        </MenuItem>
      ))}
    </Menu>
  );
}

async function exportShownNote(
  editing: NoteEditing,
  format: ExportFormat,
): Promise<LongWorkEnding | undefined> {
  // Taken now: the user may go on to another note while this one is saved.
  const { noteId, title, content, tags } = editing.store.getState();
  if (noteId === null) return undefined;
  const theme = document.documentElement.dataset.theme === 'dark' ? 'dark' : 'light';
  // The header tells of a failed save, and the file gets the text all the same.
  await editing.saveByHand().catch(() => undefined);
  const answer = await exportNoteDocument(format, { title: title.trim() || UNTITLED, content, tags, theme });
  return describeExport(answer);
}
