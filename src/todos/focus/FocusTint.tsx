import Box from '@mui/material/Box';
import { alpha, type CSSObject, type Theme } from '@mui/material/styles';
import { type RefObject, useEffect, useRef } from 'react';
import { EASING } from '../../theme/motion';
import { prefersReducedMotion } from '../../utils/dom/prefersReducedMotion';

interface FocusTintProps {
  readonly isRunning: boolean;
  /** Where the circle begins. */
  readonly originRef: RefObject<HTMLElement | null>;
}

const SPREAD_MS = 800;

/** Lies behind the panel for one session: a circle spreads from the start button, and leaves a tint while time runs. */
export function FocusTint({ isRunning, originRef }: FocusTintProps) {
  const layerRef = useRef<HTMLDivElement>(null);

  useEffect(() => {
    const layer = layerRef.current;
    const button = originRef.current?.getBoundingClientRect();
    if (!layer || !button || prefersReducedMotion()) return;
    const { left, top } = layer.getBoundingClientRect();
    const centre = `${button.left + button.width / 2 - left}px ${button.top + button.height / 2 - top}px`;
    const spread = layer.animate?.(
      { clipPath: [`circle(0 at ${centre})`, `circle(140vmax at ${centre})`], opacity: [1, TINT] },
      { duration: SPREAD_MS, easing: EASING.standard },
    );
    return () => spread?.cancel();
  }, [originRef]);

  return <Box ref={layerRef} sx={layerSx} style={{ opacity: isRunning ? TINT : 0 }} />;
}

/** What stays of the circle's colour. */
const TINT = 0.2;

function layerSx({ palette }: Theme): CSSObject {
  return {
    position: 'absolute',
    inset: 0,
    backgroundColor: alpha(palette.primary.main, 0.35),
    pointerEvents: 'none',
    transition: 'opacity 300ms ease',
  };
}
