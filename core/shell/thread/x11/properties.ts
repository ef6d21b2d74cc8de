import type { Area } from 'x11';
import type { SizeLimits } from '../protocol';
import type { AtomName } from './atoms';

/** What stands at a window for the window manager to read. */
export interface Property {
  readonly name: AtomName;
  readonly type: AtomName;
  readonly format: 8 | 32;
  readonly data: Buffer;
}

export function numberProperty(name: AtomName, type: AtomName, values: readonly number[]): Property {
  return { name, type, format: 32, data: Buffer.from(Uint32Array.from(values).buffer) };
}

export function textProperty(name: AtomName, type: AtomName, text: string): Property {
  return { name, type, format: 8, data: Buffer.from(text) };
}

export function titleProperties(title: string): readonly Property[] {
  return [textProperty('_NET_WM_NAME', 'UTF8_STRING', title), textProperty('WM_NAME', 'UTF8_STRING', title)];
}

const ONLY_DECORATIONS_COUNT = 2;

export function framelessProperty(): Property {
  return numberProperty('_MOTIF_WM_HINTS', '_MOTIF_WM_HINTS', [ONLY_DECORATIONS_COUNT, 0, 0, 0, 0]);
}

/**
 * Window managers that tile let a window float that also counts as a utility. All others go by the first type, for KDE
 * hides utilities while their program is in the background.
 */
export function floatingProperty(toAtom: (name: AtomName) => number): Property {
  const types = ['_NET_WM_WINDOW_TYPE_NORMAL', '_NET_WM_WINDOW_TYPE_UTILITY'] as const;
  return numberProperty('_NET_WM_WINDOW_TYPE', 'ATOM', types.map(toAtom));
}

const INPUT_COUNTS = 1;

/** The window manager gives such a window no keyboard, whatever is pressed in it. */
export function noKeyboardProperty(): Property {
  return numberProperty('WM_HINTS', 'WM_HINTS', [INPUT_COUNTS, 0, 0, 0, 0, 0, 0, 0, 0]);
}

const HINT = {
  userPosition: 1,
  programPosition: 4,
  minimumSize: 16,
  maximumSize: 32,
  gravity: 512,
} as const;
/** Positions mean the page's corner and not that of a frame around it, when they are set as when they are read. */
export const STATIC_GRAVITY = 10;
const LARGEST_SIZE = 32767;

/** All in pixels. Without a position the window manager places the window. */
export function sizeProperty(limits: SizeLimits, position?: Pick<Area, 'x' | 'y'>): Property {
  const flags =
    HINT.gravity |
    HINT.minimumSize |
    HINT.maximumSize |
    (position ? HINT.userPosition | HINT.programPosition : 0);
  return numberProperty('WM_NORMAL_HINTS', 'WM_SIZE_HINTS', [
    flags,
    ...[position?.x ?? 0, position?.y ?? 0, 0, 0],
    ...[limits.minWidth || 1, limits.minHeight || 1],
    ...[limits.maxWidth || LARGEST_SIZE, limits.maxHeight || LARGEST_SIZE],
    ...[0, 0, 0, 0, 0, 0, 0, 0],
    STATIC_GRAVITY,
  ]);
}
