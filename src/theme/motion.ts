import type { CSSObject } from '@mui/material/styles';

export const EASING = {
  standard: 'cubic-bezier(0.32, 0.72, 0, 1)',
  accelerate: 'cubic-bezier(0.4, 0.0, 1, 1)',
  decelerate: 'cubic-bezier(0.0, 0.0, 0.2, 1)',
  emphasize: 'cubic-bezier(0.05, 0.7, 0.1, 1)',
} as const;

export const DURATION_MS = { fast: 120, normal: 180, slow: 240 } as const;

const DURATION = { fast: '0.12s', normal: '0.18s' } as const;

interface MotionPreset {
  readonly duration: string;
  readonly easing: string;
  readonly property?: string;
  readonly keyframes?: string;
  readonly iteration?: string;
}

export const TRANSITIONS = {
  hover: { property: 'all', duration: DURATION.normal, easing: EASING.standard },
  stateChange: { property: 'all', duration: DURATION.normal, easing: EASING.standard },
  button: { property: 'all', duration: DURATION.fast, easing: EASING.standard },
  listItem: { property: 'all', duration: DURATION.normal, easing: EASING.standard },
  completion: { keyframes: 'greenSweep', duration: DURATION.fast, easing: EASING.standard },
  pulse: { keyframes: 'gentlePulse', duration: '1s', easing: EASING.standard, iteration: 'infinite' },
} as const satisfies Record<string, MotionPreset>;

/** Goes into the style that plays `completion`: a layer sweeps in from the left. */
export const greenSweepKeyframes: CSSObject = {
  '@keyframes greenSweep': {
    '0%': { transform: 'translateX(-100%)' },
    '100%': { transform: 'translateX(0%)' },
  },
};

/** Goes into the style that plays `pulse`. */
export const gentlePulseKeyframes: CSSObject = {
  '@keyframes gentlePulse': {
    '0%, 100%': { opacity: 1 },
    '50%': { opacity: 0.55 },
  },
};

/** The CSS shorthand of a preset that plays keyframes. */
export function animationCss({ keyframes, duration, easing, iteration }: MotionPreset): string {
  return `${keyframes} ${duration} ${easing} ${iteration ?? 'forwards'}`;
}

/** The CSS shorthand of a preset that follows a property. */
export function transitionCss({ property, duration, easing }: MotionPreset): string {
  return `${property ?? 'all'} ${duration} ${easing}`;
}
