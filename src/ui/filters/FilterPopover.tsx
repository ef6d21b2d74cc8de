import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import { type ReactNode, type RefObject, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { CloseIcon } from '../../icons/controlIcons';
import { isText } from '../../utils/dom/leftText';
import { rememberFocus } from '../../utils/dom/rememberFocus';
import { CompactIconButton } from '../CompactIconButton';
import { FloatingPanel } from '../floatingPanel/FloatingPanel';
import { loadPanelPosition, type PanelPosition } from '../floatingPanel/panelPosition';
import { useDraggablePanel } from '../floatingPanel/useDraggablePanel';
import { thinScrollbarSx } from '../styles/scrollbars';
import { useCloseByEscape } from '../useCloseByEscape';
import { defaultFilterPopoverPosition, POPOVER } from './filterPopoverPlace';

interface FilterPopoverProps {
  readonly open: boolean;
  readonly anchorRef: RefObject<HTMLElement | null>;
  readonly onClose: () => void;
  readonly title?: string;
  /** How many choices are in force. */
  readonly totalSelected?: number;
  readonly onClearAll?: () => void;
  readonly resultText?: string;
  readonly maxHeight?: string;
  readonly portalContainer?: Element | null;
  readonly children: ReactNode;
}

/** All filter popovers of the page open where one of them was dragged to. */
const POSITION_KEY = 'zezar.filterPopover.dragPosition';

/** The filters of a list, on a panel that floats beside it. */
export function FilterPopover({
  open,
  anchorRef,
  onClose,
  title = '筛选',
  totalSelected = 0,
  onClearAll,
  resultText,
  maxHeight = 'min(480px, calc(100vh - 120px))',
  portalContainer,
  children,
}: FilterPopoverProps) {
  const panelRef = useRef<HTMLDivElement>(null);
  const { place, dragging, startDrag, resetPlace } = usePopoverPlace(open, anchorRef, panelRef);
  useCloseByEscape(open, onClose);
  useFocusInside(open, anchorRef, panelRef);
  const clearAll = totalSelected > 0 ? onClearAll : undefined;

  return (
    <FloatingPanel
      ref={panelRef}
      open={open}
      position={place}
      width={place.width}
      // It stays open, so what is opened beside it must lie over it.
      layer="aiPanel"
      material="frosted"
      density="compact"
      ariaLabel={title}
      portalContainer={portalContainer}
      sx={{
        display: 'flex',
        flexDirection: 'column',
        // Its place is chosen for an estimated height: with many tags it would reach below the window.
        maxHeight: `min(${maxHeight}, 100vh - ${place.y + POPOVER.margin}px)`,
        borderRadius: '14px',
        outline: 'none',
      }}
    >
      <Box
        component="header"
        onMouseDown={startDrag}
        onDoubleClick={resetPlace}
        sx={{
          display: 'flex',
          alignItems: 'center',
          justifyContent: 'space-between',
          padding: '10px 10px 6px 14px',
          fontSize: '13px',
          fontWeight: 600,
          userSelect: 'none',
          cursor: dragging ? 'grabbing' : 'grab',
        }}
      >
        {title}
        <CompactIconButton title="关闭" onClick={onClose}>
          <CloseIcon />
        </CompactIconButton>
      </Box>
      <Box
        sx={{
          ...thinScrollbarSx,
          scrollbarGutter: 'auto',
          display: 'flex',
          flexDirection: 'column',
          gap: '14px',
          minHeight: 0,
          padding: '4px 14px 14px',
        }}
      >
        {children}
      </Box>
      {(resultText || clearAll) && (
        <Box
          component="footer"
          sx={{
            display: 'flex',
            alignItems: 'center',
            justifyContent: 'space-between',
            height: '38px',
            flexShrink: 0,
            padding: '0 8px 0 14px',
            borderTop: 1,
            borderColor: 'divider',
            fontSize: '12px',
            fontVariantNumeric: 'tabular-nums',
            color: 'text.secondary',
          }}
        >
          <span role="status">{resultText}</span>
          {clearAll && (
            <Button size="small" onClick={clearAll} sx={{ fontSize: '12px' }}>
              全部清除
            </Button>
          )}
        </Box>
      )}
    </FloatingPanel>
  );
}

/** Beneath the anchor, or wherever the user has dragged it. */
function usePopoverPlace(
  open: boolean,
  anchorRef: RefObject<HTMLElement | null>,
  panelRef: RefObject<HTMLDivElement | null>,
) {
  const [defaultPlace, setDefaultPlace] = useState(() => defaultFilterPopoverPosition(null));
  const [dragged, setDragged] = useState<PanelPosition | null>(null);
  const { dragging, handleDragStart, clampPosition } = useDraggablePanel({
    panelRef,
    position: dragged,
    setPosition: setDragged,
    margin: POPOVER.margin,
    estimatedWidth: POPOVER.maxWidth,
    estimatedHeight: POPOVER.estimatedHeight,
    persistKey: POSITION_KEY,
  });

  const restore = useEffectEvent(() => {
    const stored = loadPanelPosition(POSITION_KEY);
    setDragged(stored && clampPosition(stored.x, stored.y));
  });
  useLayoutEffect(() => {
    if (!open) return;
    const measure = () => setDefaultPlace(defaultFilterPopoverPosition(anchorRef.current));
    measure();
    restore();
    window.addEventListener('resize', measure);
    return () => window.removeEventListener('resize', measure);
  }, [open, anchorRef]);

  const resetPlace = () => {
    setDragged(null);
    try {
      localStorage.removeItem(POSITION_KEY);
    } catch {
      // Without storage nothing was kept.
    }
  };
  return { place: { ...defaultPlace, ...dragged }, dragging, startDrag: handleDragStart, resetPlace };
}

/** The panel stands at the end of the page, where the keyboard would hardly find it, nor its way back. */
function useFocusInside(
  open: boolean,
  anchorRef: RefObject<HTMLElement | null>,
  panelRef: RefObject<HTMLDivElement | null>,
): void {
  const giveFocusBack = useRef(() => {});
  useLayoutEffect(() => {
    const panel = panelRef.current;
    if (!panel) return;
    if (open) {
      giveFocusBack.current = rememberFocus(anchorRef.current);
      panel.tabIndex = -1;
      // Who was writing goes on, and has a pointer for the filters.
      if (!isText(document.activeElement)) panel.focus({ preventScroll: true });
    } else if ([panel, anchorRef.current].some((place) => place?.contains(document.activeElement))) {
      giveFocusBack.current(); // while the panel fades out, also when its own button has closed it
    }
  }, [open, anchorRef, panelRef]);
}
