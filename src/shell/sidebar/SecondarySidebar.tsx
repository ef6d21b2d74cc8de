import Box from '@mui/material/Box';
import type { CSSObject, Theme } from '@mui/material/styles';
import { useRef } from 'react';
import { solidWithoutBlur } from '../../theme/glass';
import { glassPaneSx, PANE_GAP } from '../../theme/panes';
import { usePaneOpacity } from '../../theme/usePaneOpacity';
import { PieceBoundary } from '../../ui/PieceBoundary';
import { useShownView } from '../layout/shownView';
import { PANELS } from './panels';
import { ResizeHandle } from './ResizeHandle';
import type { SecondarySidebarProps } from './secondarySidebarProps';
import { useColumnWidth } from './useColumnWidth';

/** The column between the navigation rail and the content, with the panel that belongs to the current view. */
export function SecondarySidebar(props: SecondarySidebarProps) {
  const { open, overlay } = props;
  const view = useShownView();
  const Panel = PANELS[view];
  const isOpen = open && Panel !== undefined;
  const column = useRef<HTMLElement>(null);
  const { width, isResizing, handle } = useColumnWidth(column, overlay);
  const opacity = usePaneOpacity();
  const takenWidth = isOpen ? width : 0;

  return (
    <Box
      // It slides only when the user opens or closes it, not when another view comes.
      key={view}
      ref={column}
      component="aside"
      inert={!isOpen}
      style={{
        width: takenWidth,
        minWidth: takenWidth,
        maxWidth: takenWidth,
        marginRight: isOpen ? PANE_GAP : 0,
        opacity: isOpen ? 1 : 0,
      }}
      sx={[(theme) => columnSx(theme, overlay, isOpen), isResizing && { transition: 'none' }]}
    >
      <Box sx={(theme) => panelSx(theme, opacity, overlay)} style={{ width }}>
        <PieceBoundary>{Panel && <Panel {...props} />}</PieceBoundary>
      </Box>
      {isOpen && <ResizeHandle {...handle} isResizing={isResizing} />}
    </Box>
  );
}

function panelSx(theme: Theme, opacity: number, isOverlay: boolean): CSSObject {
  const glass = glassPaneSx(theme, { opacity });
  return { ...glass, ...(isOverlay && solidWithoutBlur(glass)), height: '100%', overflow: 'hidden' };
}

function columnSx({ transitions, zIndex }: Theme, isOverlay: boolean, isOpen: boolean): CSSObject {
  const { create, duration, easing } = transitions;
  const timing = { duration: duration.standard, easing: easing.easeInOut };
  const sliding = create(['width', 'min-width', 'max-width', 'margin-right'], timing);
  return {
    position: 'relative',
    flexShrink: 0,
    boxSizing: 'border-box',
    // While the column opens, its panel is wider, and would lie over the content. The handle stands in the gap.
    overflow: 'clip',
    overflowClipMargin: `${PANE_GAP}px`,
    transition: `${sliding}, ${create('opacity', timing)}`,
    ...(isOverlay && {
      position: 'absolute',
      left: 0,
      top: 0,
      bottom: 0,
      zIndex: zIndex.drawer,
      overflowClipMargin: '40px', // room for the shadow
      // A glass that fades shows the text behind it as it is, not blurred.
      transition: isOpen ? sliding : 'none',
    }),
  };
}
