/*
 * Draws the button that opens the look controls in a popover, hung from a fixed point just below
 * the button. Opening measures that point, stores it, and only then shows the popover. Opening and
 * closing share one function, so the parent hears of both and can make the window tall enough
 * while the panel is open. The panel's own props pass through unchanged.
 */
import Popover, { type PopoverPosition } from '@mui/material/Popover';
import { type MouseEvent, useState } from 'react';
import { SlidersIcon } from '../../icons/assistantIcons';
import { keepEvents } from '../../utils/dom/keepEvents';
import { CardButton } from './CardButton';
import { DesktopAppearancePanel, type DesktopAppearancePanelProps } from './DesktopAppearancePanel';

/** What the open panel needs of the window's height, in px: it can't reach beyond the window. */
export const ROOM_FOR_PANEL = 210;

/**
 * `dense` is left out because the popover sets it itself.
 */
interface DesktopAppearanceButtonProps extends Omit<DesktopAppearancePanelProps, 'dense'> {
  readonly iconSize?: number;
  readonly onOpenChange: (isOpen: boolean) => void;
}

export function DesktopAppearanceButton({ iconSize, onOpenChange, ...panel }: DesktopAppearanceButtonProps) {
  // A point and not the button, which moves with the scale and would take the slider from under the pointer.
  const [corner, setCorner] = useState<PopoverPosition>();
  const [isOpen, setOpen] = useState(false);
  const changeOpen = (willBeOpen: boolean) => {
    setOpen(willBeOpen);
    onOpenChange(willBeOpen);
  };
  const open = (event: MouseEvent) => {
    const { bottom, right } = event.currentTarget.getBoundingClientRect();
    // A button whose box ends at right 280 and bottom 30 gives the point left 280, top 34. The
    // popover's top right corner goes there, unless the 8 px margin to the window's edge pushes it
    // inward.
    setCorner({ top: bottom + 4, left: right });
    changeOpen(true);
  };

  return (
    <>
      <CardButton title="外观" icon={SlidersIcon} iconSize={iconSize} onClick={open} />
      <Popover
        {...keepEvents}
        open={isOpen}
        onClose={() => changeOpen(false)}
        anchorReference="anchorPosition"
        anchorPosition={corner}
        transformOrigin={{ vertical: 'top', horizontal: 'right' }}
        marginThreshold={8}
        sx={{ WebkitAppRegion: 'no-drag' }}
        slotProps={{ paper: { sx: paperSx } }}
      >
        <DesktopAppearancePanel {...panel} dense />
      </Popover>
    </>
  );
}

/**
 * The 16 px are the popover's margin threshold of 8 px, taken on both sides.
 */
const paperSx = {
  width: '230px',
  maxWidth: 'calc(100% - 16px)',
  maxHeight: 'calc(100% - 16px)',
  padding: '10px 12px',
  backgroundColor: 'background.paper',
  backdropFilter: 'none',
} as const;
