import Box from '@mui/material/Box';
import ClickAwayListener from '@mui/material/ClickAwayListener';
import Fade from '@mui/material/Fade';
import Paper from '@mui/material/Paper';
import Portal from '@mui/material/Portal';
import { type SxProps, type Theme, ThemeProvider, useTheme } from '@mui/material/styles';
import { type CSSProperties, type DragEventHandler, type ReactNode, type Ref, useMemo } from 'react';
import { LAYERS } from '../../theme/layers';
import { keepEvents } from '../../utils/dom/keepEvents';
import { sxList } from '../styles/sxList';
import { floatingPanelSurfaceSx, type PanelLook } from './floatingPanelSurfaceSx';
import { PANEL_Z_INDEX, type PanelLayer } from './panelLayers';
import type { PanelPosition } from './panelPosition';
import { type PanelKeyboard, usePanelKeyboard } from './usePanelKeyboard';

type Length = number | string;

export interface FloatingPanelProps extends PanelLook {
  readonly open?: boolean;
  readonly children?: ReactNode;
  /** Its left and top edges in the window. */
  readonly position?: PanelPosition | null;
  readonly width?: Length;
  readonly minWidth?: Length;
  readonly maxWidth?: Length;
  readonly maxHeight?: Length;
  readonly layer?: PanelLayer;
  /** Whether the page beneath stays usable. */
  readonly pointerPassthrough?: boolean;
  readonly onClickAway?: (event: MouseEvent | TouchEvent) => void;
  readonly clickAwayDisabled?: boolean;
  readonly ariaLabel?: string;
  readonly onDrop?: DragEventHandler<HTMLDivElement>;
  readonly onDragOver?: DragEventHandler<HTMLDivElement>;
  readonly portalContainer?: Element | null;
  /** For a panel in which the user types at once. */
  readonly keyboard?: PanelKeyboard;
  readonly sx?: SxProps<Theme>;
  readonly ref?: Ref<HTMLDivElement>;
}

const FADE_MS = { enter: 160, exit: 120 };

/** A glass panel that floats above the page without being a modal dialog. */
export function FloatingPanel({
  open = true,
  layer = 'selectionPanel',
  pointerPassthrough = true,
  portalContainer,
  keyboard,
  ...panel
}: FloatingPanelProps) {
  const dialog = usePanelKeyboard(open, keyboard);
  const ownLayer = PANEL_Z_INDEX[layer] ?? PANEL_Z_INDEX.selectionPanel;
  const zIndex = dialog ? Math.max(ownLayer, LAYERS.dialog) : ownLayer;
  const catchesPointer = open && !pointerPassthrough;
  const theme = useTheme();
  const raisedTheme = useMemo(() => raisePopups(theme, zIndex), [theme, zIndex]);
  return (
    <Portal key={dialog ? 'in a dialog' : 'in the page'} container={dialog ?? portalContainer}>
      <Box
        // Otherwise Escape would also close the dialog around it.
        {...(dialog && keepEvents)}
        aria-hidden={open ? undefined : true}
        sx={{ position: 'fixed', inset: 0, zIndex, pointerEvents: catchesPointer ? 'auto' : 'none' }}
      >
        <ThemeProvider theme={raisedTheme}>
          <Fade in={open} timeout={FADE_MS} mountOnEnter unmountOnExit>
            <Panel {...panel} isOpen={open} />
          </Fade>
        </ThemeProvider>
      </Box>
    </Portal>
  );
}

type PanelProps = Omit<
  FloatingPanelProps,
  'open' | 'layer' | 'pointerPassthrough' | 'portalContainer' | 'keyboard'
> & {
  readonly isOpen: boolean;
  readonly style?: CSSProperties;
};

/** Created when the panel opens, so that the press that opened it doesn't count as one outside. */
function Panel({
  isOpen,
  children,
  position,
  width,
  minWidth,
  maxWidth,
  maxHeight,
  density = 'regular',
  material = 'solid',
  onClickAway,
  clickAwayDisabled = false,
  ariaLabel,
  sx,
  style,
  ...paperProps
}: PanelProps) {
  const paper = (
    <Paper
      elevation={0}
      role={ariaLabel ? 'dialog' : undefined}
      aria-label={ariaLabel}
      {...paperProps}
      // Left and top stand in the element's own style, because a drag writes them there too.
      style={{ ...style, left: position?.x, top: position?.y, width, minWidth, maxWidth, maxHeight }}
      sx={[
        { position: 'fixed', pointerEvents: 'auto', WebkitAppRegion: 'no-drag' },
        (theme) => floatingPanelSurfaceSx(theme, { density, material }),
        ...sxList(sx),
      ]}
    >
      {children}
    </Paper>
  );
  if (!onClickAway) return paper;
  return (
    <ClickAwayListener
      mouseEvent="onMouseDown"
      touchEvent="onTouchStart"
      onClickAway={(event) => {
        if (isOpen && !clickAwayDisabled) onClickAway(event);
      }}
    >
      {paper}
    </ClickAwayListener>
  );
}

/** Menus, lists and tooltips that are opened from a panel lie above it. */
function raisePopups(theme: Theme, zIndex: number): Theme {
  return {
    ...theme,
    zIndex: { ...theme.zIndex, modal: zIndex + 1, snackbar: zIndex + 1, tooltip: zIndex + 2 },
  };
}
