/*
 * Builds window specs for tests: a plain frameless window of 800 by 600, in which a test changes
 * only what it is about.
 */
import { randomUUID } from 'node:crypto';
import type { WindowLook, WindowSpec } from '../../core/shell/thread/protocol';

export const PLAIN_LOOK: WindowLook = {
  isAlwaysOnTop: false,
  isAlwaysBelow: false,
  isOffTaskbar: false,
  isOnAllWorkspaces: false,
  opacity: 1,
  cornerRadius: 0,
  letsClicksThrough: false,
  staysOnDesktop: false,
  isResizable: true,
};

/**
 * The change is spread last and shallowly: a given token leaves the address with the generated
 * one, and a given look replaces PLAIN_LOOK whole.
 */
export function makeSpec(id: number, change: Partial<WindowSpec> = {}): WindowSpec {
  const token = randomUUID();
  return {
    id,
    token,
    address: `http://zezar.localhost/w/${token}/index.html`,
    title: `Window ${id}`,
    isFrameless: true,
    size: { width: 800, height: 600 },
    position: { x: 100, y: 80 },
    limits: {},
    look: PLAIN_LOOK,
    ...change,
  };
}
