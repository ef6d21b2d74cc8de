/*
 * Builds the style of the orb's square area and of the layers inside it, which are told apart by
 * their data-part attribute. A shared rule stacks the layers in the middle, and the rules after it
 * give each its size, paint and movement. The colours come from the theme's primary colour and its
 * light or dark mode. Hovering is read from data-hovered on the area, and pressing from the
 * --press variable, which counts as 1 while unset.
 */
import { alpha, type CSSObject, type Theme } from '@mui/material/styles';
import { stillForm } from '../../ui/styles/stillForm';
import { ORB_AREA } from './OrbMotion';

/**
 * The shimmer names only its 50% step, so it starts from and returns to the element's own
 * background position. It needs the blob's backgroundSize of 160%, since a gradient as large as
 * its box would have no room to move.
 */
const KEYFRAMES: CSSObject = {
  '@keyframes zezarOrbMorph': {
    '0%, 100%': { borderRadius: '58% 42% 46% 54% / 52% 56% 44% 48%' },
    '33%': { borderRadius: '44% 56% 60% 40% / 46% 42% 58% 54%' },
    '66%': { borderRadius: '52% 48% 40% 60% / 60% 50% 50% 40%' },
  },
  '@keyframes zezarOrbShimmer': { '50%': { backgroundPosition: '100% 100%' } },
  '@keyframes zezarOrbCircle': { to: { rotate: '360deg' } },
};

/** The area that the pointer counts in, with all parts in its middle. */
export function orbSx({ palette }: Theme): CSSObject {
  const isDark = palette.mode === 'dark';
  const { main } = palette.primary;
  const glass = `linear-gradient(135deg, ${alpha('#fff', isDark ? 0.15 : 0.45)}, ${alpha(main, isDark ? 0.2 : 0.25)})`;
  // The filter drops whatever is less than half opaque, so the glass needs a body behind it.
  const liquid: CSSObject = { backgroundImage: glass, backgroundColor: alpha(main, 0.8) };
  // The hover rules at the end carry one more attribute selector than the part rules, so they win
  // over them. The satellite grows on hover from 24 × 0.4 = 9.6px to 24 × 0.8 = 19.2px, and its
  // centre stays 62px from the middle.
  return {
    ...KEYFRAMES,
    position: 'relative',
    width: `${ORB_AREA}px`,
    height: `${ORB_AREA}px`,
    borderRadius: '50%',
    '& [data-part]': {
      position: 'absolute',
      inset: 0,
      margin: 'auto',
      borderRadius: '50%',
      pointerEvents: 'none',
      transition: 'scale 240ms ease, opacity 240ms ease',
    },
    '& [data-part="goo"]': { opacity: isDark ? 0.7 : 0.55 },
    '& [data-part="glow"]': { ...square(128), backgroundColor: alpha(main, 0.28), filter: 'blur(18px)' },
    '& [data-part="blob"]': {
      ...square(112),
      ...liquid,
      backgroundSize: '160% 160%',
      scale: 'var(--press, 1)',
      animation: 'zezarOrbMorph 6s ease-in-out infinite, zezarOrbShimmer 12s ease-in-out infinite',
      ...stillForm(),
    },
    '& [data-part="attractor"]': {
      ...square(40),
      ...liquid,
      opacity: 0,
      animation: 'zezarOrbMorph 3s ease-in-out infinite',
      ...stillForm(),
    },
    '& [data-part="orbit"]': { animation: 'zezarOrbCircle 16s linear infinite', ...stillForm() },
    '& [data-part="satellite"]': { ...square(24), ...liquid, translate: '62px 0', scale: '0.4' },
    '& [data-part="droplet"]': { ...square(20), ...liquid },
    '& [data-part="highlight"]': {
      ...square(96),
      backgroundImage: `radial-gradient(circle at 32% 28%, ${alpha('#fff', isDark ? 0.4 : 0.75)}, transparent 52%)`,
      filter: 'blur(4px)',
    },
    '&[data-hovered] [data-part="attractor"]': { opacity: 0.95, scale: 'calc(1.15 * var(--press, 1))' },
    '&[data-hovered] [data-part="satellite"]': { scale: '0.8' },
  };
}

/**
 * The shared rule centres a part with inset 0 and auto margins, which works only with a set width
 * and height. Without them a part stretches over the whole area, as the orbit does.
 */
function square(side: number): CSSObject {
  return { width: `${side}px`, height: `${side}px` };
}
