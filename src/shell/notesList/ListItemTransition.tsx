import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { EASING } from '../../theme/motion';
import { prefersReducedMotion } from '../../utils/dom/prefersReducedMotion';

interface ListItemTransitionProps {
  /** Whether the row is present. */
  readonly in: boolean;
  readonly children: ReactNode;
}

/** After so many milliseconds nothing is left to see of a row that goes. */
export const ROW_EXIT_MS = 220;

/** Stands around a row of a list: it is there at once, and folds away when it goes. */
export function ListItemTransition({ in: isPresent, children }: ListItemTransitionProps) {
  const row = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => (isPresent || !row.current ? undefined : foldAway(row.current)), [isPresent]);
  return (
    <div ref={row} inert={!isPresent}>
      {children}
    </div>
  );
}

/** Answers how to bring the row back. */
function foldAway(row: HTMLElement): (() => void) | undefined {
  if (prefersReducedMotion()) return undefined;
  const play = (keyframes: Keyframe[], duration: number, easing: string) =>
    row.animate?.(keyframes, { duration, easing, fill: 'forwards' });
  const clipped = { overflow: 'hidden' };
  const animations = [
    play(
      [
        { ...clipped, height: `${row.offsetHeight}px` },
        { ...clipped, height: 0 },
      ],
      ROW_EXIT_MS,
      EASING.standard,
    ),
    play([{ opacity: 0 }], 140, 'ease'),
    play([{ transform: 'translateX(-8px) scale(0.985)' }], 180, 'cubic-bezier(0.2, 0, 0, 1)'),
  ];
  return () => {
    for (const animation of animations) animation?.cancel();
  };
}
