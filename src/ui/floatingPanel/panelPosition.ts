import { readStored, writeStored } from '../../utils/pageStorage';

export interface PanelPosition {
  readonly x: number;
  readonly y: number;
}

export interface Size {
  readonly width: number;
  readonly height: number;
}

/** The nearest position that keeps a panel inside its surroundings. One that is too large is held at the margin. */
export function clampInside(
  { x, y }: PanelPosition,
  panel: Size,
  around: Size,
  margin: number,
): PanelPosition {
  const clamp = (value: number, free: number) =>
    Math.min(Math.max(value, margin), Math.max(free - margin, margin));
  return { x: clamp(x, around.width - panel.width), y: clamp(y, around.height - panel.height) };
}

/** The position that was kept under this key, if there is one that can be used. */
export function loadPanelPosition(key: string | null | undefined): PanelPosition | null {
  if (!key) return null;
  const stored = readStored(key);
  return isPosition(stored) ? { x: stored.x, y: stored.y } : null;
}

export function savePanelPosition(
  key: string | null | undefined,
  position: PanelPosition | null | undefined,
): void {
  if (key && position) writeStored(key, { x: position.x, y: position.y });
}

function isPosition(value: unknown): value is PanelPosition {
  return (
    typeof value === 'object' &&
    value !== null &&
    'x' in value &&
    'y' in value &&
    Number.isFinite(value.x) &&
    Number.isFinite(value.y)
  );
}
