/*
 * Draws a square icon button with a tooltip, whose press moves the focus to the canvas before it
 * runs the caller's handler. The label is its accessible name, and the tooltip too unless another
 * is given.
 */
import ButtonBase, { type ButtonBaseProps } from '@mui/material/ButtonBase';
import Tooltip from '@mui/material/Tooltip';
import type { MouseEvent } from 'react';
import type { AppIcon } from '../../icons/createAppIcon';
import { focusCanvas } from '../panels/componentParts';

interface ToolButtonProps extends ButtonBaseProps {
  readonly label: string;
  readonly tooltip?: string;
  readonly icon: AppIcon;
}

/** A button of the editor's own inside the drawing component. Its colours come from there. */
export function ToolButton({ label, tooltip = label, icon: Icon, onClick, ...props }: ToolButtonProps) {
  const press = (event: MouseEvent<HTMLButtonElement>) => {
    // The component hears keys only while it has the focus.
    focusCanvas(event.currentTarget);
    // Comes last, so that a focus which the handler sets itself isn't taken away again.
    onClick?.(event);
  };
  // The caller's props stand before onClick and sx: they can replace the label, but neither the
  // press nor the look.
  return (
    <Tooltip title={tooltip} enterDelay={450}>
      <ButtonBase aria-label={label} {...props} onClick={press} sx={buttonSx}>
        <Icon sx={{ fontSize: 19 }} />
      </ButtonBase>
    </Tooltip>
  );
}

/**
 * The chosen state is drawn from aria-pressed alone, so a caller has to pass that attribute to
 * show it.
 */
const buttonSx = {
  flexShrink: 0,
  width: 36,
  height: 36,
  borderRadius: '9px',
  color: 'var(--board-text)',
  transition: 'background-color 120ms ease, color 120ms ease',
  '&:hover': { backgroundColor: 'var(--board-hover)' },
  '&:active': { backgroundColor: 'var(--board-pressed)' },
  '&[aria-pressed="true"]': {
    color: 'iconAccent',
    backgroundColor: 'var(--board-selected)',
    boxShadow: 'inset 0 0 0 1px var(--board-selected-border)',
  },
};
