import { HeadlessWindowSystem } from './headless/HeadlessWindowSystem';
import { type PlainHooks, PlainWindowSystem } from './plain/PlainWindowSystem';
import type { Emit, ShortcutCommands, StartAnswer } from './protocol';
import type { Served } from './rpc';
import { connectWin32 } from './win32';
import type { WindowSystem } from './windowSystem';
import { connectX11 } from './x11';

/** What manages the windows on this computer. */
export interface DesktopSystem {
  readonly mode: StartAnswer['mode'];
  readonly windows: WindowSystem;
  readonly shortcuts: Served<ShortcutCommands>;
  /** Told each time a browser has started, where its windows are found by its process. */
  setBrowser?(processId: number): void;
  close(): void;
}

const noShortcuts: Served<ShortcutCommands> = {
  registerShortcut: () => undefined,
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
    const found = process.platform === 'win32' ? await connectWin32(plain) : undefined;
    return {
      mode: 'windows',
      windows: found ?? plain,
      shortcuts: noShortcuts,
      setBrowser: found && ((processId) => found.setBrowser(processId)),
      close: () => {},
    };
  }
  const desktop = isHeadless
    ? undefined
    : await connectX11({
        displaysChanged,
        shortcutPressed: (accelerator) => emit('shortcutPressed', { accelerator }),
      });
  if (desktop) return { mode: 'windows', ...desktop };
  return { mode: 'headless', windows: new HeadlessWindowSystem(), shortcuts: noShortcuts, close: () => {} };
}
