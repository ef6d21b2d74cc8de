/*
 * Checks, with a bare object as `window`, that signals sent before the binding is installed are
 * kept by type: the later `keys` replaces the earlier, and `drag` is dropped.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { takeDesktopSignal } from './signal';

afterEach(() => void vi.unstubAllGlobals());

it('tells the desktop what it missed of the page before it listened', () => {
  const page = {};
  vi.stubGlobal('window', page);
  const signal = takeDesktopSignal();
  signal({ type: 'keys', areHeard: false });
  signal({ type: 'keys', areHeard: true });
  signal({ type: 'drag', x: 1, y: 2 });
  const heard: unknown[] = [];
  Reflect.set(page, 'zezarDesktopSignal', (text: string) => heard.push(JSON.parse(text)));
  expect(heard).toEqual([{ type: 'keys', areHeard: true }]);
});
