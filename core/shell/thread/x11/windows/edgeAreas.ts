import type { Area } from 'x11';

/** Where a frameless window is held to resize it, in the window manager's order: clockwise from the top left corner. */
export function edgeAreas(width: number, height: number, edge: number, corner: number): readonly Area[] {
  // The corners of a very small window meet in its middle.
  const cornerWidth = Math.max(1, Math.min(corner, Math.floor(width / 2)));
  const cornerHeight = Math.max(1, Math.min(corner, Math.floor(height / 2)));
  const right = width - cornerWidth;
  const bottom = height - cornerHeight;
  // The X server refuses an area without a size.
  const between = { width: Math.max(1, right - cornerWidth), height: Math.max(1, bottom - cornerHeight) };

  return [
    { x: 0, y: 0, width: cornerWidth, height: cornerHeight },
    { x: cornerWidth, y: 0, width: between.width, height: edge },
    { x: right, y: 0, width: cornerWidth, height: cornerHeight },
    { x: width - edge, y: cornerHeight, width: edge, height: between.height },
    { x: right, y: bottom, width: cornerWidth, height: cornerHeight },
    { x: cornerWidth, y: height - edge, width: between.width, height: edge },
    { x: 0, y: bottom, width: cornerWidth, height: cornerHeight },
    { x: 0, y: cornerHeight, width: edge, height: between.height },
  ];
}
