/*
 * Carries out window commands by looking up the window's id, partly on the window itself and
 * partly on its native counterpart. Browser and window are looked up anew at each call, so no
 * command holds on to one that has been replaced or closed. With an unknown id a command does
 * nothing; only opening a window fails without a browser.
 */
import type { WindowCommands } from '../protocol';
import type { Served } from '../rpc';
import { closeInspector, openInspector } from './inspector';
import type { ProgramBrowser } from './ProgramBrowser';

/** The core's wishes for its windows. One that has gone wants nothing any more. */
export function createWindowCommands(getBrowser: () => ProgramBrowser | undefined): Served<WindowCommands> {
  const get = (id: number) => getBrowser()?.getWindow(id);
  const native = (id: number) => get(id)?.native;

  return {
    async openWindow(spec) {
      const browser = getBrowser();
      if (!browser) throw new Error('The browser is not running');
      await browser.openWindow(spec);
    },
    showWindow: (id, withFocus) => native(id)?.show(withFocus),
    hideWindow: (id) => get(id)?.hide(),
    focusWindow: (id) => native(id)?.focus(),
    minimizeWindow: (id) => native(id)?.minimize(),
    restoreWindow: (id) => native(id)?.restore(),
    maximizeWindow: (id) => native(id)?.maximize(),
    unmaximizeWindow: (id) => native(id)?.unmaximize(),
    setWindowBounds: (id, bounds) => native(id)?.setBounds(bounds),
    setWindowLimits: (id, limits) => native(id)?.setLimits(limits),
    setWindowTitle: (id, title) => native(id)?.setTitle(title),
    changeWindowLook: (id, look) => native(id)?.changeLook(look),
    closeWindow: (id) => getBrowser()?.closeWindow(id),
    reloadPage: (id) => get(id)?.reload(),
    // A factor of 1 removes the override; 1.5 on a display with pixel ratio 2 gives a ratio of 3.
    setPageZoom: (id, factor) => get(id)?.zoom.set(factor),
    getNativeHandle: (id) => native(id)?.handle,
    // The second `?.` is needed because not every native window has this method.
    keepDialog: (id, processId) => native(id)?.keepDialog?.(processId),
    async openInspector(id) {
      const [browser, window] = [getBrowser(), get(id)];
      // The pipe comes from the browser and the target from the window, so both must exist.
      if (browser && window) await openInspector(browser.pipe, window.page.targetId);
    },
    async closeInspector(id) {
      const [browser, window] = [getBrowser(), get(id)];
      if (browser && window) await closeInspector(browser.pipe, window.page.targetId);
    },
  };
}
