/*
 * Connects to the X server and builds the window system and the shortcuts on one shared
 * connection. The scale is read first, because displays and windows are made with it; the
 * remaining questions go out together. Windows and shortcuts share one `HearingPages`, through
 * which shortcuts learn when to give way to a focused page.
 */
import type { Shape } from 'x11';
import type { Display } from '../../types/windows';
import { ALL_ABILITIES } from '../abilities';
import type { ShortcutCommands } from '../protocol';
import type { Served } from '../rpc';
import type { WindowSystem } from '../windowSystem';
import type { AtomName } from './atoms';
import { Connection } from './Connection';
import { Displays } from './displays/Displays';
import { readScale } from './displays/readScale';
import { Scale } from './displays/Scale';
import { HearingPages } from './input/HearingPages';
import { Shortcuts } from './input/Shortcuts';
import { makeEdgeCursors } from './windows/ResizeEdges';
import { X11Windows } from './windows/X11Windows';

interface X11Hooks {
  displaysChanged(displays: readonly Display[]): void;
  shortcutPressed(accelerator: string): void;
}

export interface X11Desktop {
  readonly windows: WindowSystem;
  readonly shortcuts: Served<ShortcutCommands>;
  close(): void;
}

/** Nothing when no X server answers. */
export async function connectX11(hooks: X11Hooks): Promise<X11Desktop | undefined> {
  if (!process.env.DISPLAY) return undefined;
  // Only a failure to open turns into nothing. When a later request fails, the returned promise
  // rejects.
  const connection = await Connection.open().catch(() => undefined);
  if (!connection) return undefined;

  const { X } = connection;
  const scale = new Scale(await readScale(connection));
  const [displays, shape, compositor, supported] = await Promise.all([
    Displays.watch(connection, scale, hooks.displaysChanged),
    connection.ask<Shape>((reply) => X.require('shape', reply)),
    connection.ask<number>((reply) => X.GetSelectionOwner(connection.toAtom('_NET_WM_CM_S0'), reply)),
    connection.readNumbers(connection.root, '_NET_SUPPORTED'),
  ]);
  // The root window lists atoms as numbers, so a name has to become its atom before the
  // comparison.
  const isSupported = (name: AtomName) => supported.includes(connection.toAtom(name));
  const hearingPages = new HearingPages(connection);
  const tools = {
    connection,
    hearingPages,
    scale,
    shape,
    edgeCursors: makeEdgeCursors(connection),
    movesOnRequest: isSupported('_NET_MOVERESIZE_WINDOW'),
    isUnderWayland: Boolean(process.env.WAYLAND_DISPLAY),
  };
  // What follows the spread overrides it. A selection owner of 0 means that no compositor runs,
  // and then opacity is not offered.
  const windows = new X11Windows(tools, displays, {
    ...ALL_ABILITIES,
    minimize: isSupported('_NET_WM_ACTION_MINIMIZE'),
    opacity: compositor !== 0,
    desktopLayer: false,
  });
  const shortcuts = new Shortcuts(connection, hearingPages, hooks.shortcutPressed);
  return {
    windows,
    shortcuts: {
      registerShortcut: async (accelerator, isLeftToPages) => {
        const isHeld = await shortcuts.register(accelerator, isLeftToPages);
        // 'outside' tells the caller that the grab is given up while a page that hears keys has
        // the focus. A failed registration stays false either way.
        return isHeld && isLeftToPages ? 'outside' : isHeld;
      },
      unregisterShortcut: (accelerator) => shortcuts.unregister(accelerator),
    },
    close: () => connection.close(),
  };
}
