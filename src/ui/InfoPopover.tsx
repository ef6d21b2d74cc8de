/*
 * Wraps a popover so that it leaves the focus in a text field that had it at the moment of
 * opening.
 */
import Popover, { type PopoverProps } from '@mui/material/Popover';
import { useState } from 'react';
import { isText } from '../utils/dom/leftText';
import { useCloseByEscape } from './useCloseByEscape';

interface InfoPopoverProps extends PopoverProps {
  readonly onClose: () => void;
}

/** A popover to read: who was writing when it opened goes on writing. */
export function InfoPopover({ open, onClose, ...popover }: InfoPopoverProps) {
  const [state, setState] = useState({ open: false, isWriting: false });
  // Set during render, before the popover can move the focus; the comparison keeps this to one run
  // for each change of open.
  if (state.open !== open) setState({ open, isWriting: isText(document.activeElement) });
  const isWriting = open && state.isWriting;
  useCloseByEscape(isWriting, onClose);
  return (
    <Popover
      {...popover}
      open={open}
      onClose={onClose}
      disableAutoFocus={isWriting}
      disableEnforceFocus={isWriting}
    />
  );
}
