/*
 * Runs as a worker, answers the commands that arrive at its parent port and sends events back
 * through the same port. `start` reaches the window system first, because the browser is launched
 * with its windows. Both are kept in module variables that the other commands read at each call,
 * so these also see a browser started later. The window system stays when the browser exits, and
 * the next `start` uses it again.
 */
import { parentPort } from 'node:worker_threads';
import { createClipboardCommands } from './browser/clipboard';
import { findBrowser } from './browser/findBrowser.mjs';
import { ProgramBrowser } from './browser/ProgramBrowser';
import { letRun } from './browser/ProtocolSession';
import { createPageNotifications } from './browser/pageNotifications';
import { tellOfOldBrowser } from './browser/tellOfOldBrowser';
import { createWindowCommands } from './browser/windowCommands';
import { createDesktopServices } from './bus';
import { type DesktopSystem, reachDesktop } from './desktopSystem';
import type { DesktopCommands, Emit, TrayCommands } from './protocol';
import { type Served, serveCommands } from './rpc';

// The desktop thread: it holds the browser and the window system, and never does anything that takes long.

const port = parentPort;
if (!port) throw new Error('The desktop thread is started as a worker');
const emit: Emit = (event, payload) => port.postMessage({ event, payload });

/**
 * `close` is taken out because the rest is spread into the command table, where every key can be
 * called from the other side.
 */
const { close: closeServices, ...services } = createDesktopServices(emit);
const isLinux = process.platform === 'linux';
let system: DesktopSystem | undefined;
let browser: ProgramBrowser | undefined;
let isStopping = false;

const requireBrowser = () => {
  if (!browser) throw new Error('The browser is not running');
  return browser;
};

/**
 * Looked up at each call, since `system` is set only by `start`. Until then, or where the system
 * brings no tray, the desktop services answer.
 */
const findTray = (): Served<TrayCommands> => system?.tray ?? services;

serveCommands<DesktopCommands>(port, {
  /** Called again after the browser died. */
  async start(options) {
    const program = findBrowser();
    if (!program) throw new Error('No browser was found. ZEZAR_BROWSER can name one.');
    // A display that has gone cannot tell where the pointer is. What it knew of windows would be missing in a new one.
    if (system) await system.windows.getPointer();
    // A later `start` keeps the first system, so its own `isHeadless` no longer changes the mode.
    system ??= await reachDesktop(options.isHeadless, emit);
    const { mode, windows } = system;

    const started = await ProgramBrowser.start(
      program,
      { ...options, isHeadless: mode === 'headless' },
      windows,
      emit,
    );
    browser = started;
    letRun('Asking for the version', tellOfOldBrowser(started.pipe));
    // The process is asked for its id only where the system takes one; elsewhere the answer
    // carries no `browserId`.
    const browserId = system.setBrowser && (await started.getProcessId());
    if (browserId !== undefined) system.setBrowser?.(browserId);
    started.exited.then(() => {
      browser = undefined;
      emit('browserExited', { wasExpected: isStopping });
    });
    return { mode, abilities: windows.abilities, displays: windows.getDisplays(), browserId };
  },
  async stop() {
    // Set before the browser ends, so that `browserExited` tells of an expected exit.
    isStopping = true;
    await browser?.end();
    await closeServices();
    await system?.close();
  },
  ...createWindowCommands(() => browser),
  ...createClipboardCommands(() => requireBrowser().utilityPage),
  ...services,
  // Where the services of a Linux desktop are missing, the browser shows notifications.
  ...(isLinux ? {} : createPageNotifications(() => requireBrowser().utilityPage)),
  // The tray commands must stand after `...services`: the later key wins, and otherwise the
  // system's own tray would not be asked.
  showTray: (tray) => findTray().showTray(tray),
  isTrayShown: () => findTray().isTrayShown(),
  changeTray: (change) => findTray().changeTray(change),
  removeTray: () => findTray().removeTray(),
  getPointer: () => system?.windows.getPointer() ?? { x: 0, y: 0 },
  registerShortcut: (accelerator, isLeftToPages) =>
    system?.shortcuts.registerShortcut(accelerator, isLeftToPages),
  unregisterShortcut: (accelerator) => system?.shortcuts.unregisterShortcut(accelerator),
});
