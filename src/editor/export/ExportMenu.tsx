import ListItemText from '@mui/material/ListItemText';
import Menu from '@mui/material/Menu';
import MenuItem from '@mui/material/MenuItem';
import { useState } from 'react';
import { errorMessage } from '../../../common/errorMessage';
import { EXPORT_FORMATS, type ExportFormat } from '../../../common/types/notes/noteDocument';
import { notifyError, notifySuccess, notifyWarning, type ToastStay } from '../../ui/notify/notify';
import { keepEvents } from '../../utils/dom/keepEvents';
import type { NoteEditing } from '../note/NoteEditing';
import { UNTITLED } from './buildExportHtml';
import { exportNoteDocument } from './exportNoteDocument';

interface ExportMenuProps {
  /** The menu opens beneath it. None while it is closed. */
  readonly anchorEl: HTMLElement | null;
  readonly onClose: () => void;
  readonly editing: NoteEditing;
}

const CHOICES = Object.keys(EXPORT_FORMATS) as readonly ExportFormat[];

const DONE: ToastStay = { place: 'corner', ms: 3000 };
const PROBLEM: ToastStay = { place: 'corner', ms: 5000 };

/** Writes the note to a file. Keep it on the page while it is closed: it knows whether an export still runs. */
export function ExportMenu({ anchorEl, onClose, editing }: ExportMenuProps) {
  const [isRunning, setRunning] = useState(false);
  const run = async (format: ExportFormat) => {
    onClose();
    setRunning(true);
    await exportShownNote(editing, format);
    setRunning(false);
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

async function exportShownNote(editing: NoteEditing, format: ExportFormat): Promise<void> {
  // Taken now: the user may go on to another note while this one is saved.
  const { noteId, title, content, tags } = editing.store.getState();
  if (noteId === null) return;
  const theme = document.documentElement.dataset.theme === 'dark' ? 'dark' : 'light';
  // The header tells of a failed save, and the file gets the text all the same.
  await editing.saveByHand().catch(() => undefined);
  try {
    const answer = await exportNoteDocument(format, {
      title: title.trim() || UNTITLED,
      content,
      tags,
      theme,
    });
    if (answer.success) {
      const { filePath, warning } = answer;
      if (warning) notifyWarning(`已导出到 ${filePath}；${warning}`, PROBLEM);
      else notifySuccess(`已导出到 ${filePath}`, DONE);
    } else if (!answer.canceled) notifyError(answer.error || '导出失败', PROBLEM);
  } catch (error) {
    console.error('导出笔记失败:', error);
    notifyError(errorMessage(error) || '导出失败', PROBLEM);
  }
}
