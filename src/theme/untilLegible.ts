import { getContrastRatio } from '@mui/material/styles';

const STEP = 0.05;

interface Legibility {
  readonly ground: string;
  /** As the guidelines for accessible pages count it: 4.5 for texts, 3 for marks. */
  readonly contrast: number;
  /** Darkens or lightens by a share. */
  readonly change: (color: string, share: number) => string;
  readonly firstShare?: number;
}

/** The colour, changed as little as it takes to tell it from its ground. */
export function untilLegible(
  color: string,
  { ground, contrast, change, firstShare = 0 }: Legibility,
): string {
  for (let share = firstShare; share < 1; share += STEP) {
    const changed = share === 0 ? color : change(color, share);
    if (getContrastRatio(changed, ground) >= contrast) return changed;
  }
  return change(color, 1);
}
