/** For what stands in while something loads: nothing flickers when that takes but a moment. */
export const appearLateSx = {
  animation: 'appear 200ms 400ms backwards',
  '@keyframes appear': { from: { opacity: 0 } },
} as const;
