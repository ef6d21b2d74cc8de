/*
 * Connects the window, keys, tray icon and session end to the parent's port, then stays in the
 * window's message loop. Events are posted to the port; commands are fetched from it by hand,
 * because the blocked thread gets no port events from Node.js. All handlers must be in place
 * before `run`.
 */
import { parentPort, receiveMessageOnPort } from 'node:worker_threads';
import type { Emit } from '../../protocol';
import { serveAtOnce } from '../../rpc';
import { loadSystemLibraries } from '../libraries';
import { COMMANDS_WAIT, type ListenerCommands, type Listening } from './commands';
import { createForeground } from './foreground';
import { MessageWindow } from './MessageWindow';
import { SessionEnd } from './SessionEnd';
import { SystemKeys } from './SystemKeys';
import { TrayIcon } from './TrayIcon';

// The thread that hears the tray icon and the system-wide keys of Windows. It waits in the system, not in Node.js, so
// it costs nothing at rest, and an open menu holds nobody up.

const WM_TIMECHANGE = 0x1e;

const port = parentPort;
if (!port) throw new Error('The listener is started as a worker');
const emit: Emit = (event, payload) => port.postMessage({ event, payload });

const libraries = await loadSystemLibraries();
const window = new MessageWindow(libraries);
const foreground = createForeground(libraries);
const keys = new SystemKeys(libraries, window, (accelerator) => {
  foreground.lend();
  emit('shortcutPressed', { accelerator });
});
const tray = new TrayIcon(libraries, window, {
  clicked(isDouble) {
    foreground.lend();
    emit('trayClicked', { isDouble });
  },
  chosen(id) {
    foreground.lend();
    emit('menuItemClicked', { id });
  },
});

const answer = serveAtOnce<ListenerCommands>(port, {
  showTray: (spec) => tray.show(spec),
  changeTray: (change) => tray.change(change),
  isTrayShown: () => tray.isShown(),
  removeTray: () => tray.remove(),
  registerShortcut: (accelerator) => keys.register(accelerator),
  unregisterShortcut: (accelerator) => keys.unregister(accelerator),
  setBrowser: (processId) => foreground.setBorrower(processId),
  end() {
    // A session end that is waiting may go on first. The icon goes while the window that names it
    // still exists, and the loop is told to stop last. `session` is declared further down, but is
    // set before any command is taken.
    session.release();
    tray.remove();
    window.end();
  },
});
const takeCommands = () => {
  for (let next = receiveMessageOnPort(port); next; next = receiveMessageOnPort(port)) answer(next.message);
};
// An open menu has a message loop of its own that skips the tick of `run`; this message still
// reaches the window there.
window.on(COMMANDS_WAIT, takeCommands);
window.on(WM_TIMECHANGE, () => emit('clockChanged', {}));
const session = new SessionEnd(libraries, window, { takeCommands, ends: () => emit('sessionEnds', {}) });
// Has to go out before `run` blocks: the parent needs the handle to wake this thread.
port.postMessage({ window: window.handle } satisfies Listening);
window.run(takeCommands);
