import Box from '@mui/material/Box';
import Popover from '@mui/material/Popover';
import { type MouseEvent, type ReactNode, useState } from 'react';
import { flushSync } from 'react-dom';
import { OverflowIcon } from '../../icons/commandIcons';
import { CompactIconButton } from '../../ui/CompactIconButton';
import { keepEvents } from '../../utils/dom/keepEvents';
import { moveByArrowKeys } from './moveByArrowKeys';
import { toolsSx } from './toolbarStyles';

interface MoreToolsProps {
  readonly tabIndex: number;
  /** The tools that the toolbar has no room for. */
  readonly children: ReactNode;
}

export function MoreTools({ tabIndex, children }: MoreToolsProps) {
  const [anchor, setAnchor] = useState<HTMLElement | null>(null);
  const close = () => setAnchor(null);
  const closeForTool = ({ target }: MouseEvent) => {
    // Before the tool does its work: an open menu holds the focus, which the text needs.
    if (target instanceof Element && target.closest('button')) flushSync(close);
  };

  return (
    <>
      <CompactIconButton
        title="更多"
        aria-expanded={anchor !== null}
        tabIndex={tabIndex}
        onClick={(event) => setAnchor(event.currentTarget)}
      >
        <OverflowIcon />
      </CompactIconButton>
      <Popover
        {...keepEvents}
        keepMounted // the menu or dialog of a tool stays open when this closes
        anchorEl={anchor}
        open={anchor !== null}
        onClose={close}
        anchorOrigin={{ vertical: 'bottom', horizontal: 'right' }}
        transformOrigin={{ vertical: 'top', horizontal: 'right' }}
        // From where it lay in a wider window, it would be measured too narrow.
        slotProps={{ paper: { sx: { width: 'max-content' } } }}
      >
        <Box
          role="toolbar"
          aria-label="更多"
          onClickCapture={closeForTool}
          onKeyDown={moveByArrowKeys}
          sx={[toolsSx, { flexWrap: 'wrap', maxWidth: '280px', padding: '6px' }]}
        >
          {children}
        </Box>
      </Popover>
    </>
  );
}
