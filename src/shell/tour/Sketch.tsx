/*
 * Draws a fixed picture in the tour's colours. The SVG has no `viewBox`, so its units are pixels:
 * another width or height would crop the drawing or add space, not scale it.
 */
import { useTourColors } from './tourColors';

/** A notebook, a star and a curl. */
export function Sketch() {
  // The strokes come from the outer group. `marker` fills a page set 4 px right of and below the
  // notebook's outline, and `gold` fills the star.
  const { accent, gold, marker } = useTourColors();
  return (
    <svg aria-hidden="true" width={176} height={72} style={{ display: 'block', margin: '6px 0 0 -2px' }}>
      <g fill="none" stroke={accent} strokeWidth={1.8} strokeLinecap="round" strokeLinejoin="round">
        <g transform="rotate(-7 32 36)">
          <rect x={14} y={12} width={42} height={54} rx={6} fill={marker} stroke="none" />
          <rect x={10} y={8} width={42} height={54} rx={6} />
          <path d="M6 19h8M6 30h8M6 41h8M6 52h8M22 23h20M22 32h20M22 41c3-4 4 3 7 0s4 1 6 0" />
        </g>
        <path d="M66 52c14 9 35 7 42-5 6-11-8-17-12-7-5 13 18 22 38 4" />
        <path d="M148 12c1.5 9 4 12 13 14-9 2-11.5 5-13 14-1.5-9-4-12-13-14 9-2 11.5-5 13-14z" fill={gold} />
        <path d="M167 11v5M164.5 13.5h5M76 20v.1M124 15v.1" />
      </g>
    </svg>
  );
}
