/*
 * Starts the export of the given notes as long work and shows whether it is running. That state is
 * kept under a name in the store for long work and not in the button, which only reads it.
 */
import Button from '@mui/material/Button';
import type { SxProps, Theme } from '@mui/material/styles';
import { createAppIcon, glyph } from '../../icons/createAppIcon';
import { runLongWork, useIsRunning } from '../../store/longWork';
import type { MultiSelectReport } from '../../ui/lists/multiSelection';
import { exportNotes } from './exportNotes';

interface ExportZipButtonProps {
  readonly ids: MultiSelectReport['selectedIds'];
  readonly sx?: SxProps<Theme>;
}

/** An arrow into a tray. */
const ExportIcon = createAppIcon(
  'ExportIcon',
  glyph(
    [
      'M10.9 3.4A1.1 1.1 0 0 1 13.1 3.4V11.2L15.4 8.9A1.1 1.1 0 0 1 17 10.4L12.8 14.7A1.1 1.1 0 0 1 11.2 14.7L7 10.4A1.1 1.1 0 0 1 8.6 8.9L10.9 11.2Z',
    ],
    [
      'M4.1 14A1.1 1.1 0 0 1 6.3 14V17.2A1.6 1.6 0 0 0 7.9 18.8H16.1A1.6 1.6 0 0 0 17.7 17.2V14A1.1 1.1 0 0 1 19.9 14V17.4A3.6 3.6 0 0 1 16.3 21H7.7A3.6 3.6 0 0 1 4.1 17.4Z',
    ],
  ),
);

/** Writes the notes to a ZIP file that the user chooses. */
export function ExportZipButton({ ids, sx }: ExportZipButtonProps) {
  // Must be the same name as in runLongWork below, or the button would neither be disabled nor
  // change its label during the export. An empty list disables it too, so no export starts without
  // notes.
  const isRunning = useIsRunning('export');
  return (
    <Button
      color="inherit"
      disabled={isRunning || ids.length === 0}
      startIcon={<ExportIcon />}
      onClick={() => runLongWork('export', () => exportNotes(ids))}
      sx={sx}
    >
      {isRunning ? '导出中…' : '导出 ZIP'}
    </Button>
  );
}
