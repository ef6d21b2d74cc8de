/*
 * Draws the strip at the top of the main window and of secondary ones. Its background drags the
 * window, two clusters of controls stand at its ends, and the title lies in the middle. The
 * distances of the clusters come from the bar's style and from whether the system draws a frame;
 * the same layout decides whether WindowButtons appears and on which side. The state of the pin
 * comes from usePinned, and the titles from hooks that each have a small component.
 */
import Box from '@mui/material/Box';
import type { CSSObject, Theme } from '@mui/material/styles';
import type { ReactNode } from 'react';
import { useI18n } from '../../i18n/translate';
import { useStore } from '../../store/useStore';
import { LAYERS } from '../../theme/layers';
import { strongControlsSx, titleGroundSx } from '../../theme/panes';
import { usePaneOpacity } from '../../theme/usePaneOpacity';
import { CompactIconButton } from '../../ui/CompactIconButton';
import { TOP_CENTRE } from '../../ui/notify/toasts';
import { ellipsisSx } from '../../ui/styles/ellipsisSx';
import { RecordingSign } from '../../ui/voice/RecordingSign';
import { NoteFileDropHandler } from '../fileDrop/NoteFileDropHandler';
import { SyncStatusIndicator } from '../syncStatus/SyncStatusIndicator';
import { useViewTitle } from '../useViewTitle';
import { AiCommandCenterButton } from './AiCommandCenterButton';
import { type BarLayout, getBarLayout } from './barLayout';
import { MinibarIcon } from './icons';
import { PinWindowButton } from './PinWindowButton';
import { canPin, usePinned } from './usePinned';
import { useStandaloneTitle } from './useStandaloneTitle';
import { WindowButtons } from './WindowButtons';

interface TitleBarProps {
  readonly isStandalone?: boolean;
  /** What a standalone window was opened for. */
  readonly windowType?: string | null;
  /**
   * Takes away the title and the assistant's button. The other controls stay, among them the one
   * that calls onMinibarClick.
   */
  readonly isMinibarMode?: boolean;
  /** Without it the window becomes a small bar, and stays one. */
  readonly onMinibarClick?: () => void;
}

/** Moves the window and tells what it shows. Holds the window's buttons where the system draws none. */
export function TitleBar({
  isStandalone = false,
  windowType = null,
  isMinibarMode = false,
  onMinibarClick = shrinkWindow,
}: TitleBarProps) {
  const { t } = useI18n();
  const layout = useBarLayout();
  const [isPinned, togglePinned] = usePinned();
  // Stronger controls are for the main window alone, and there only while its panes let something
  // shine through.
  const controlsSx = usePaneOpacity() < 1 && !isStandalone ? strongControlsSx : {};

  // In a standalone window the bar itself is the anchor TOP_CENTRE. AppToolbar gives the same name
  // to its middle group.
  return (
    <Box component="header" sx={[barSx, groundSx, isStandalone && { anchorName: TOP_CENTRE }]}>
      <Cluster sx={{ left: `${layout.left}px`, ...controlsSx }}>
        {canPin() && (
          <PinWindowButton
            active={isPinned}
            onClick={togglePinned}
            label={t(isPinned ? 'toolbar.windowButtons.unpin' : 'toolbar.windowButtons.pin')}
          />
        )}
        {!isStandalone && <NoteFileDropHandler />}
        {isStandalone && (
          <CompactIconButton title={t('toolbar.minibarMode')} onClick={onMinibarClick}>
            <MinibarIcon />
          </CompactIconButton>
        )}
        <RecordingSign />
      </Cluster>
      {!isMinibarMode && (
        <Box component="span" sx={titleSx}>
          {isStandalone ? <StandaloneTitle windowType={windowType} /> : <ViewTitle />}
        </Box>
      )}
      <Cluster sx={{ right: `${layout.right}px`, ...controlsSx }}>
        {!isStandalone && !isMinibarMode && <AiCommandCenterButton />}
        <SyncStatusIndicator />
      </Cluster>
      {layout.buttons && <WindowButtons side={layout.buttons} />}
    </Box>
  );
}

/**
 * A component rather than a hook call in TitleBar: which title is needed depends on a condition,
 * and hooks may not be called conditionally. A new title also redraws just this text.
 */
function ViewTitle() {
  return useViewTitle();
}

function StandaloneTitle({ windowType }: { readonly windowType: string | null }) {
  return useStandaloneTitle(windowType);
}

/**
 * The style is subscribed to, but the frame is read from the root element while drawing, so a
 * change of that attribute alone redraws nothing. Style mac without a system frame gives left 76,
 * right 12 and buttons at the left.
 */
function useBarLayout(): BarLayout {
  const style = useStore((state) => state.titleBarStyle);
  return getBarLayout(style, document.documentElement.dataset.frame === 'system');
}

/** Buttons on the bar: a press on them, or between them, doesn't move the window. */
function Cluster({ sx, children }: { readonly sx: CSSObject; readonly children: ReactNode }) {
  return <Box sx={[clusterSx, sx]}>{children}</Box>;
}

/**
 * At 200 pixels the title has no width left, since it keeps 180 free at both ends. A refusal is
 * only logged.
 */
function shrinkWindow(): void {
  appBridge.window.setSize(200, 40).catch((error) => console.error(error));
}

const barSx = {
  position: 'relative',
  zIndex: LAYERS.titleBar,
  flex: 'none',
  width: '100%',
  height: '32px',
  userSelect: 'none',
  WebkitAppRegion: 'drag',
} as const;

const groundSx = (theme: Theme) => (theme.custom.onWallpaper ? titleGroundSx(theme) : {});

/**
 * Without no-drag the system would take presses here as the start of moving the window, and the
 * buttons would get no clicks. 2 pixels above and 28 of height centre the cluster in the bar's 32.
 */
const clusterSx = {
  position: 'absolute',
  top: '2px',
  display: 'flex',
  alignItems: 'center',
  gap: '2px',
  height: '28px',
  WebkitAppRegion: 'no-drag',
} as const;

/**
 * Equal insets keep the title in the middle of the window although the ends need different room.
 * The wider end reserves 140 pixels; with one button of 28 that makes 168, still clear of the 180.
 */
const titleSx = {
  position: 'absolute',
  inset: '0 180px',
  textAlign: 'center',
  lineHeight: '32px',
  fontSize: '13px',
  fontWeight: 500,
  opacity: 0.8,
  pointerEvents: 'none',
  ...ellipsisSx,
} as const;
