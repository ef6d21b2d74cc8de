/*
 * Draws a modal window with a title row, a scrolling body and a closing button at the bottom. It
 * holds no open state: it is open for as long as it is rendered, so its owner closes it by no
 * longer rendering it.
 */
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Dialog from '@mui/material/Dialog';
import DialogActions from '@mui/material/DialogActions';
import DialogContent from '@mui/material/DialogContent';
import DialogTitle from '@mui/material/DialogTitle';
import { type ReactNode, useId } from 'react';
import { CloseIcon } from '../../../icons/controlIcons';
import { glassSx } from '../../../theme/glass';
import { CompactIconButton } from '../../../ui/CompactIconButton';
import { thinScrollbarSx } from '../../../ui/styles/scrollbars';

interface CalendarDialogProps {
  readonly title: string;
  /** Between the title and the close button. */
  readonly tools?: ReactNode;
  /**
   * Called for the backdrop and Escape as well as for both buttons.
   */
  readonly onClose: () => void;
  readonly children: ReactNode;
}

/** The frame of what the calendar shows for reading. */
export function CalendarDialog({ title, tools, onClose, children }: CalendarDialogProps) {
  // Names the dialog after its title for screen readers, with an id that stays unique on the page.
  const titleId = useId();
  // Only a long title shrinks, to an ellipsis. The box of the tools takes the free width even when
  // empty, which keeps the close button at the right edge.
  return (
    <Dialog
      open
      fullWidth
      maxWidth="md"
      aria-labelledby={titleId}
      onClose={onClose}
      slotProps={{ paper: { sx: (theme) => ({ ...glassSx(theme, 'window'), maxHeight: '80vh' }) } }}
    >
      <Box sx={{ display: 'flex', alignItems: 'center', gap: '10px', padding: '18px 18px 4px 24px' }}>
        <DialogTitle id={titleId} noWrap sx={{ flex: '0 1 auto', padding: 0 }}>
          {title}
        </DialogTitle>
        <Box
          sx={{ flex: '1 0 auto', display: 'flex', alignItems: 'center', justifyContent: 'space-between' }}
        >
          {tools}
        </Box>
        <CompactIconButton aria-label="关闭" onClick={onClose}>
          <CloseIcon />
        </CompactIconButton>
      </Box>
      <DialogContent sx={{ ...thinScrollbarSx, display: 'flex', flexDirection: 'column' }}>
        {children}
      </DialogContent>
      <DialogActions sx={{ paddingTop: '8px' }}>
        <Button onClick={onClose}>关闭</Button>
      </DialogActions>
    </Dialog>
  );
}
