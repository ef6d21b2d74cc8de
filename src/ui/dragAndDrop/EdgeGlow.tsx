/*
 * Draws a coloured band along the window edge that the pointer is near and lets it fade out
 * afterwards. `edge` decides the opacity, while the state remembers the last edge, so that the
 * band still has a place while it fades.
 */
import Box from '@mui/material/Box';
import { alpha, type CSSObject } from '@mui/material/styles';
import { useEffect, useState } from 'react';
import { EASING } from '../../theme/motion';
import type { WindowEdge } from './dragReports';

const DEPTH = '60px';
/**
 * Slightly longer than the opacity transition of 0.32s. With a shorter stay the band would vanish
 * before it had faded.
 */
const STAY_MS = 350;

const BANDS: Readonly<Record<WindowEdge, CSSObject>> = {
  top: { top: 0, left: 0, width: '100%', height: DEPTH },
  bottom: { bottom: 0, left: 0, width: '100%', height: DEPTH },
  left: { top: 0, left: 0, width: DEPTH, height: '100%' },
  right: { top: 0, right: 0, width: DEPTH, height: '100%' },
};

const INWARDS = { top: 'to bottom', bottom: 'to top', left: 'to right', right: 'to left' } as const;

interface EdgeGlowProps {
  /** The one that the pointer is near to. */
  readonly edge: WindowEdge | null;
  readonly layer: number;
}

/** Tells that a release here does something. It fades where the pointer has left. */
export function EdgeGlow({ edge, layer }: EdgeGlowProps) {
  const [lastEdge, setLastEdge] = useState(edge);
  // Set while rendering, so React renders again at once with the new edge. The comparison keeps
  // this from looping.
  if (edge && edge !== lastEdge) setLastEdge(edge);
  useEffect(() => {
    if (edge) return;
    const timer = setTimeout(() => setLastEdge(null), STAY_MS);
    // An edge that comes back within the 350 ms cancels the pending removal.
    return () => clearTimeout(timer);
  }, [edge]);

  const shownEdge = edge ?? lastEdge;
  if (!shownEdge) return null;
  return (
    <Box
      data-testid="edge-glow"
      sx={(theme) => ({
        position: 'fixed',
        ...BANDS[shownEdge],
        zIndex: layer,
        pointerEvents: 'none',
        opacity: edge ? 1 : 0,
        transition: `opacity 0.32s ${EASING.standard}`,
        background: `linear-gradient(${INWARDS[shownEdge]}, ${alpha(theme.palette.primary.main, 0x60 / 0xff)}, transparent)`,
      })}
    />
  );
}
