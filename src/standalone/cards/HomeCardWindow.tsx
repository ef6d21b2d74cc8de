/*
 * Shows one built-in home card in a desktop window, with a strip to drag it by and controls in the
 * corner. The look comes from a shared hook and decides the strip's height, which in turn enters
 * the calculation of the window's height. The data is tied to a key that a timer asks to renew
 * each minute. Targets the user opens are handed to the bridge.
 */
import Box from '@mui/material/Box';
import { useEffect, useRef, useState } from 'react';
import { clickThroughActive } from '../../../common/desktopCardLook';
import type { CardTarget } from '../../../common/types/widgets/desktopCard';
import { BuiltInCard } from '../../home/BuiltInCard';
import { useHomeCardData } from '../../home/data/useHomeCardData';
import { useTodoRefresh } from '../../home/data/useTodoRefresh';
import { HOME_BUILTIN_CARDS } from '../../store/home/homeCards';
import { useStore } from '../../store/useStore';
import { afterComingBack } from '../../utils/dom/afterPress';
import { DesktopCardControls } from './CardControls';
import { CardSurface, HIDDEN_SCROLLBAR, WHILE_POINTED_AT } from './CardSurface';
import { ROOM_FOR_PANEL } from './DesktopAppearanceButton';
import { useAutoFitHeight } from './useAutoFitHeight';
import { useDesktopAppearance } from './useDesktopAppearance';

const REFRESH_MS = 60_000;

interface HomeCardWindowProps {
  readonly cardId: string;
  readonly cardKey: string;
  readonly layer: string | null;
}

/** One card of the home page on the desktop. All that it leads to opens in the main window. */
export function HomeCardWindow({ cardId, cardKey, layer }: HomeCardWindowProps) {
  const look = useDesktopAppearance();
  const data = useHomeCardData({ refreshKey: useRefreshKey() });
  // While the panel is open, the content is at least `ROOM_FOR_PANEL / scale` high in its own
  // pixels: at a scale of 0.75 that is 280, drawn as 210 on the screen. The content's growth then
  // makes the window grow.
  const [isPanelOpen, setPanelOpen] = useState(false);
  const content = useRef<HTMLDivElement>(null);
  const { scale } = look.appearance;
  const hasGrip = clickThroughActive(look.appearance);
  // The drawn strip and the fitted height must use this same number, or the window would be cut
  // off or leave a gap. With a scale of 0.9 and 150 px of content, the 16 px strip gives 14.4 +
  // 150 + 1, rounded up to 166.
  const stripHeight = hasGrip ? 16 : 10;
  useAutoFitHeight(content, stripHeight, true, scale);
  useEffect(() => {
    document.title = HOME_BUILTIN_CARDS.find(({ id }) => id === cardId)?.name ?? 'Zezar';
  }, [cardId]);

  return (
    <CardSurface look={look}>
      <Box data-desktop-handle sx={{ ...stripSx, height: stripHeight }}>
        {hasGrip && <Box sx={gripSx} />}
      </Box>
      <DesktopCardControls
        cardKey={cardKey}
        layer={layer}
        look={look}
        onPanelChange={setPanelOpen}
        sx={{ ...cornerSx, top: stripHeight + 3 }}
      />
      <Box sx={bodySx}>
        <div ref={content} style={{ minHeight: isPanelOpen ? ROOM_FOR_PANEL / scale : undefined }}>
          <BuiltInCard id={cardId} data={data} onOpenTarget={openInMain} />
        </div>
      </Box>
    </CardSurface>
  );
}

/** Nobody keeps this window's notes loaded, and a card may lie there for days. */
function useRefreshKey(): number {
  const [refreshKey, refresh] = useTodoRefresh();
  // The interval is cleared on unmount and whenever `refresh` changes, so two timers don't run
  // side by side.
  useEffect(() => {
    const timer = setInterval(refresh, REFRESH_MS);
    return () => clearInterval(timer);
  }, [refresh]);
  useEffect(() => {
    // The first are asked for before the card is drawn.
    if (refreshKey === 0) return undefined;
    // The returned value serves as the effect's cleanup, so each new key ends the former
    // registration before the next one starts.
    return afterComingBack(() => void useStore.getState().loadNotes());
  }, [refreshKey]);
  return refreshKey;
}

function openInMain(target: CardTarget): void {
  appBridge.widgets.openInMain(target).catch((error) => console.error(error));
}

/**
 * `flex: 'none'` keeps the strip from shrinking below the height that the window was fitted for.
 */
const stripSx = { flex: 'none', display: 'grid', placeItems: 'center', WebkitAppRegion: 'drag' } as const;

const gripSx = {
  width: '24px',
  height: '3px',
  borderRadius: '2px',
  backgroundColor: 'text.secondary',
  opacity: 0.3,
  transition: 'opacity 150ms ease',
  [WHILE_POINTED_AT]: { opacity: 0.8 },
} as const;

/**
 * Taken out of the flow, so the controls add nothing to the measured height.
 */
const cornerSx = { position: 'absolute', zIndex: 1, right: '8px' } as const;

/**
 * `minHeight: 0` lets this flex item become smaller than its content and scroll. The card inside
 * gets `height: 'auto'`, as the window is fitted to the content and not the other way round.
 */
const bodySx = {
  ...HIDDEN_SCROLLBAR,
  flex: 1,
  minHeight: 0,
  overflow: 'hidden auto',
  '& [data-home-card], & [data-home-card]:hover': {
    height: 'auto',
    padding: '2px 14px 12px',
    borderRadius: 0,
    backgroundColor: 'transparent',
  },
  // The card's header makes room for the controls, so that its own button stays within reach.
  '& header': { transition: 'padding 150ms ease' },
  [WHILE_POINTED_AT]: { '& header': { paddingRight: '96px', '& > div': { display: 'none' } } },
} as const;
