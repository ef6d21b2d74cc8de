import { setTimeout as sleep } from 'node:timers/promises';
import type { Connection } from '../Connection';

const FIRST_BUTTON = 256;
const STEP_MS = 8;
/** Pages tell places in whole units, which can be several pixels. */
const INACCURACY = 4;

export interface PixelPoint {
  readonly x: number;
  readonly y: number;
}

interface Pointer extends PixelPoint {
  readonly isHeld: boolean;
}

export async function readPointer(connection: Connection): Promise<Pointer> {
  const { X, root } = connection;
  const answer = await connection.ask<{ rootX: number; rootY: number; keyMask: number }>((reply) =>
    X.QueryPointer(root, reply),
  );
  return { x: answer.rootX, y: answer.rootY, isHeld: (answer.keyMask & FIRST_BUTTON) !== 0 };
}

/** Where the pointer took hold: at `press`, which a page told, unless that is where it still is. */
export function findStart(pointer: PixelPoint, press = pointer): PixelPoint {
  return Math.hypot(pointer.x - press.x, pointer.y - press.y) > INACCURACY ? press : pointer;
}

/** Waits until the held pointer leaves `start`, or its first button is up. */
export async function isDragged(connection: Connection, start: PixelPoint): Promise<boolean> {
  for (;;) {
    const { x, y, isHeld } = await readPointer(connection);
    if (!isHeld) return false;
    if (x !== start.x || y !== start.y) return true;
    await sleep(STEP_MS);
  }
}

/**
 * Tells each step of the pointer until its first button is up. The window manager could move a window by itself, but
 * not here: since the press the browser holds the pointer.
 */
export async function followPointer(
  connection: Connection,
  press: PixelPoint | undefined,
  moved: (pointer: PixelPoint, start: PixelPoint) => void,
): Promise<void> {
  let last = await readPointer(connection);
  const start = findStart(last, press);
  if (last.isHeld && last !== start) moved(last, start);
  while (last.isHeld) {
    await sleep(STEP_MS);
    const pointer = await readPointer(connection);
    if (pointer.x !== last.x || pointer.y !== last.y) moved(pointer, start);
    last = pointer;
  }
}
