import Fade from '@mui/material/Fade';
import Popover, { type PopoverProps } from '@mui/material/Popover';
import type { ReactNode } from 'react';
import { keepEvents } from '../../utils/dom/keepEvents';

export interface PickerProps {
  readonly value: string;
  readonly onChange: (value: string) => void;
  /** Asks the owner to clear `anchorEl`. */
  readonly onClose: () => void;
  /** The button it hangs from. None while it is closed. */
  readonly anchorEl: Element | null;
}

interface PickerPopoverProps extends Pick<PickerProps, 'anchorEl'> {
  readonly label: string;
  /** A click outside takes what was entered, and Escape discards it. */
  readonly onClose: PopoverProps['onClose'];
  readonly children: ReactNode;
}

/** Closing discards the content at once, so a picker always starts from the value in force. */
export function PickerPopover({ anchorEl, onClose, label, children }: PickerPopoverProps) {
  if (!anchorEl) return null;
  return (
    <Popover
      {...keepEvents}
      open
      anchorEl={anchorEl}
      onClose={onClose}
      anchorOrigin={{ vertical: 'bottom', horizontal: 'left' }}
      transformOrigin={{ vertical: 'top', horizontal: 'left' }}
      transitionDuration={200}
      slots={{ transition: Fade }}
      slotProps={{ paper: { role: 'dialog', 'aria-label': label, sx: { marginTop: '4px' } } }}
    >
      {children}
    </Popover>
  );
}
