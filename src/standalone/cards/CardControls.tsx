/*
 * Draws the small buttons of a card's window, in two sets. A desktop card addresses the core by
 * its cardKey to change its layer or to be removed, while a plain widget window pins and closes
 * itself. Both share one layer button, which shows the state it is given and leaves the action to
 * its owner.
 */
import Box from '@mui/material/Box';
import type { SxProps, Theme } from '@mui/material/styles';
import type { ReactNode } from 'react';
import { ZezarPinIcon } from '../../icons/appIcons';
import { CloseIcon } from '../../icons/controlIcons';
import { canPin, usePinned } from '../../shell/titleBar/usePinned';
import { sxList } from '../../ui/styles/sxList';
import { CardButton } from './CardButton';
import { WHILE_POINTED_AT } from './CardSurface';
import { DesktopAppearanceButton } from './DesktopAppearanceButton';
import { DesktopDragHandle } from './DesktopDragHandle';
import type { DesktopLook } from './useDesktopAppearance';

interface DesktopCardControlsProps {
  readonly cardKey: string;
  /** As the window was opened. */
  readonly layer: string | null;
  /**
   * Carries the current appearance and the way to preview another; both go to the appearance
   * button.
   */
  readonly look: DesktopLook;
  readonly iconSize?: number;
  /**
   * Tells the owner when the appearance panel opens or closes.
   */
  readonly onPanelChange: (isOpen: boolean) => void;
  readonly sx?: SxProps<Theme>;
  /** Stands before the layer button. */
  readonly children?: ReactNode;
}

/** They show while the pointer is over the card. A request that fails leaves the window as it is. */
export function DesktopCardControls(props: DesktopCardControlsProps) {
  const { cardKey, layer, look, iconSize, onPanelChange, sx, children } = props;
  // The opening layer gives the starting state. The toggle is left aside, because the change is
  // asked for by cardKey below.
  const [isOnTop] = usePinned(layer === 'top');
  const { widgets } = appBridge;
  // The data-desktop-handle mark is what WHILE_POINTED_AT looks for: when the keyboard focus is on
  // a control in here, the strip shows without a pointer. The caller's sx comes last and wins.
  return (
    <Box data-desktop-handle sx={[controlsSx, fadingSx, ...sxList(sx)]}>
      <DesktopDragHandle iconSize={iconSize} />
      <DesktopAppearanceButton
        appearance={look.appearance}
        onPreview={look.preview}
        onOpenChange={onPanelChange}
        iconSize={iconSize}
      />
      {children}
      <LayerButton
        isOnTop={isOnTop}
        iconSize={iconSize}
        onClick={() => widgets.setDesktopLayer(cardKey, isOnTop ? 'desktop' : 'top')}
      />
      <CardButton
        title="从桌面移除"
        icon={CloseIcon}
        iconSize={iconSize}
        onClick={() => widgets.unpinFromDesktop(cardKey)}
      />
    </Box>
  );
}

/** Of a widget's window that is no card on the desktop. */
export function PlainWindowControls({ iconSize }: { readonly iconSize: number }) {
  // Here the hook's own toggle is used, as this window has no cardKey to name.
  const [isOnTop, toggle] = usePinned();
  return (
    <Box sx={controlsSx}>
      <LayerButton isOnTop={isOnTop} iconSize={iconSize} onClick={toggle} />
      <CardButton
        title="关闭"
        icon={CloseIcon}
        iconSize={iconSize}
        onClick={() => appBridge.window.close()}
      />
    </Box>
  );
}

interface LayerButtonProps {
  readonly isOnTop: boolean;
  readonly iconSize?: number;
  readonly onClick: () => void;
}

function LayerButton({ isOnTop, ...props }: LayerButtonProps) {
  // Where pinning isn't possible the button is left out, and the others stay.
  if (!canPin()) return null;
  return (
    <CardButton
      {...props}
      title={isOnTop ? '取消置顶（贴在桌面）' : '置顶'}
      icon={ZezarPinIcon}
      sx={isOnTop ? { '& svg': { color: 'iconAccent' } } : undefined}
    />
  );
}

/**
 * Takes the strip out of the window's drag region, where presses would move the window instead of
 * reaching the buttons.
 */
const controlsSx = { flex: 'none', display: 'flex', gap: '1px', WebkitAppRegion: 'no-drag' } as const;

/**
 * Opacity alone would leave unseen buttons that still take clicks, so pointer events are switched
 * off and on along with it.
 */
const fadingSx = {
  opacity: 0,
  pointerEvents: 'none',
  transition: 'opacity 150ms ease',
  [WHILE_POINTED_AT]: { opacity: 1, pointerEvents: 'auto' },
} as const;
