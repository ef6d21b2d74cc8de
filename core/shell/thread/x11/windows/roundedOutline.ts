type Rectangle = readonly [x: number, y: number, width: number, height: number];

/** The rectangles that make up an area with round corners: one for each row of a corner, one for all between. */
export function roundedOutline(width: number, height: number, radius: number): readonly Rectangle[] {
  const rounded = Math.min(radius, Math.floor(width / 2), Math.floor(height / 2));
  const rows: Rectangle[] = [];
  for (let row = 0; row < rounded; row++) {
    const fromCentre = rounded - row - 0.5;
    const inset = Math.round(rounded - Math.sqrt(rounded ** 2 - fromCentre ** 2));
    rows.push([inset, row, width - 2 * inset, 1], [inset, height - row - 1, width - 2 * inset, 1]);
  }
  return [...rows, [0, rounded, width, height - 2 * rounded]];
}
