import { HeadlessWindowSystem } from './headless/HeadlessWindowSystem';
import { type PlainHooks, PlainWindowSystem } from './plain/PlainWindowSystem';
import type { Emit, ShortcutCommands, StartAnswer, TrayCommands } from './protocol';
import type { Served } from './rpc';
import { connectWin32 } from './win32';
import { SystemListener } from './win32/SystemListener';
import type { WindowSystem } from './windowSystem';
import { connectX11 } from './x11';

/** What manages the windows on this computer. */
export interface DesktopSystem {
  readonly mode: StartAnswer['mode'];
  readonly windows: WindowSystem;
  readonly shortcuts: Served<ShortcutCommands>;
  /** Where it isn't the message bus that leads to one. */
  readonly tray?: Served<TrayCommands>;
  /** Told each time a browser has started, where its windows are found by its process. */
  setBrowser?(processId: number): void;
  close(): void | Promise<void>;
}

const noShortcuts: Served<ShortcutCommands> = {
  registerShortcut: () => undefined,
  unregisterShortcut: () => {},
};

/** Pages that a visitor's own browser shows leave the keys to that browser. */
const unheardShortcuts: Served<ShortcutCommands> = {
  registerShortcut: () => true,
  unregisterShortcut: () => {},
};

/** Without a display, or when none is wanted, no window ever shows. */
export async function reachDesktop(isHeadless: boolean, emit: Emit): Promise<DesktopSystem> {
  const displaysChanged: PlainHooks['displaysChanged'] = (displays) => emit('displaysChanged', { displays });
  if (!isHeadless && (process.platform === 'win32' || process.platform === 'darwin')) {
    const plain = new PlainWindowSystem({
      displaysChanged,
      themeChanged: (isDark) => emit('themeChanged', { isDark }),
    });
    if (process.platform === 'darwin') {
      return { mode: 'windows', windows: plain, shortcuts: noShortcuts, close: () => {} };
    }
    const [windows, listener] = await Promise.all([connectWin32(plain), SystemListener.start(emit)]);
    return {
      mode: 'windows',
      windows: windows ?? plain,
      shortcuts: listener?.shortcuts ?? noShortcuts,
      tray: listener?.tray,
      setBrowser(processId) {
        windows?.setBrowser(processId);
        listener?.setBrowser(processId);
      },
      close: () => listener?.end(),
    };
  }
  const desktop = isHeadless
    ? undefined
    : await connectX11({
        displaysChanged,
        shortcutPressed: (accelerator) => emit('shortcutPressed', { accelerator }),
      });
  if (desktop) return { mode: 'windows', ...desktop };
  return {
    mode: 'headless',
    windows: new HeadlessWindowSystem(),
    shortcuts: unheardShortcuts,
    close: () => {},
  };
}
