/*
 * Draws the orb as stacked spans and ties it to the pointer. The `data-part` names are the
 * contract with `OrbMotion`, which looks parts up by them and moves them without React rendering
 * again.
 */
import Box from '@mui/material/Box';
import type { SxProps, Theme } from '@mui/material/styles';
import { useId } from 'react';
import { sxList } from '../../ui/styles/sxList';
import { prefersReducedMotion } from '../../utils/dom/prefersReducedMotion';
import { OrbMotion } from './OrbMotion';
import { orbSx } from './orbSx';

/** Makes the blurred edges hard again, so that shapes near each other flow together. */
const ALPHA_CONTRAST = '1 0 0 0 0  0 1 0 0 0  0 0 1 0 0  0 0 0 19 -9';

/** The assistant's face: a drop of liquid glass, 240 px square, that reaches for the pointer. */
export function AiOrb({ sx }: { readonly sx?: SxProps<Theme> }) {
  // Each orb needs its own id, or two on one page would share a filter reference.
  const filterId = useId();
  // The filter blurs the shapes and then maps alpha a to 19a - 9: 0.5 stays 0.5, 0.4 falls to 0
  // and 0.6 is capped at 1.
  return (
    <Box aria-hidden sx={[frameSx, ...sxList(sx)]}>
      <Box ref={followPointer} sx={orbSx}>
        <svg aria-hidden width={0} height={0}>
          <filter id={filterId} colorInterpolationFilters="sRGB">
            <feGaussianBlur stdDeviation={8} />
            <feColorMatrix values={ALPHA_CONTRAST} />
          </filter>
        </svg>
        <span data-part="glow" />
        <span data-part="goo" style={{ filter: `url("#${filterId}")` }}>
          <span data-part="blob" />
          <span data-part="attractor" />
          <span data-part="orbit">
            <span data-part="satellite" />
          </span>
        </span>
        <span data-part="highlight" />
      </Box>
    </Box>
  );
}

/**
 * A ref callback whose returned function React calls on unmount. Standing outside the component,
 * it keeps its identity, so a new render does not restart the motion.
 */
function followPointer(area: HTMLElement | null) {
  return area && !prefersReducedMotion() ? new OrbMotion(area).start() : undefined;
}

const frameSx = {
  flex: 'none',
  display: 'grid',
  placeItems: 'center',
  width: '240px',
  height: '240px',
} as const;
