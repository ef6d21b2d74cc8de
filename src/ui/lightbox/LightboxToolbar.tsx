/*
 * Draws the zoom and close buttons in the top right corner of the viewer. It holds no state: the
 * zoom comes in as a prop and each press goes out through a callback, so the owner applies the
 * limits. Clicks stop at the bar, because one that reached the viewer around it would close it.
 */
import Box from '@mui/material/Box';
import ButtonBase from '@mui/material/ButtonBase';
import type { CSSObject } from '@mui/material/styles';
import type { ReactNode } from 'react';
import { CloseIcon, MinusIcon, PlusIcon } from '../../icons/controlIcons';

interface LightboxToolbarProps {
  readonly zoom: number;
  /**
   * The step is added to the zoom, not multiplied: 0.25 takes 1 to 1.25, shown as 125%.
   */
  readonly onZoomBy: (step: number) => void;
  readonly onReset: () => void;
  readonly onClose: () => void;
}

export function LightboxToolbar({ zoom, onZoomBy, onReset, onClose }: LightboxToolbarProps) {
  return (
    <Box onClick={(event) => event.stopPropagation()} sx={TOOLBAR_SX}>
      <ToolbarButton title="缩小" onClick={() => onZoomBy(-0.25)}>
        <MinusIcon fontSize="inherit" />
      </ToolbarButton>
      <ToolbarButton title="点击重置" onClick={onReset}>
        <Box component="span" sx={{ minWidth: '40px', fontSize: '12.5px', fontWeight: 600 }}>
          {Math.round(zoom * 100)}%
        </Box>
      </ToolbarButton>
      <ToolbarButton title="放大" onClick={() => onZoomBy(0.25)}>
        <PlusIcon fontSize="inherit" />
      </ToolbarButton>
      <ToolbarButton title="关闭 (Esc)" onClick={onClose}>
        <CloseIcon fontSize="inherit" />
      </ToolbarButton>
    </Box>
  );
}

interface ToolbarButtonProps {
  readonly title: string;
  readonly onClick: () => void;
  readonly children: ReactNode;
}

/**
 * The title is both tooltip and accessible name, since the icons bring no text. On the reset
 * button it replaces the percentage as the name.
 */
function ToolbarButton({ title, onClick, children }: ToolbarButtonProps) {
  return (
    <ButtonBase title={title} aria-label={title} onClick={onClick} sx={BUTTON_SX}>
      {children}
    </ButtonBase>
  );
}

/**
 * The default cursor replaces the grabbing hand that the bar would inherit from a zoomed viewer.
 */
const TOOLBAR_SX: CSSObject = {
  position: 'absolute',
  top: '16px',
  right: '16px',
  display: 'flex',
  gap: '2px',
  padding: '4px',
  borderRadius: '12px',
  color: '#ffffff',
  backgroundColor: 'rgba(24,24,27,0.6)',
  cursor: 'default',
};

const BUTTON_SX: CSSObject = {
  minWidth: '32px',
  height: '32px',
  borderRadius: '8px',
  fontSize: '18px',
  transition: 'background-color 160ms ease',
  '&:hover': { backgroundColor: 'rgba(255,255,255,0.14)' },
  '&.Mui-focusVisible': { outlineColor: '#ffffff' },
};
