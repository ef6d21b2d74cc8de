/** A dot that says something by its colour alone, and so keeps it under the system's contrast themes. */
export const colorDotSx = (size: number) =>
  ({
    flexShrink: 0,
    width: `${size}px`,
    height: `${size}px`,
    borderRadius: '50%',
    forcedColorAdjust: 'none',
  }) as const;
