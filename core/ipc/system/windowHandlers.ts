/*
 * Connects page requests to windows in two ways. Requests about the page's own window act on the
 * window that the shell passes in as the sender, so a page names no id for them. Requests for
 * other windows, the focus session and reminders go on to the WindowManager, which keeps the
 * windows under their ids. Registration reads the installed shell once and hands its channels to
 * the four groups.
 */
import type { ResultEnvelope } from '../../../common/types/result';
import type {
  Bounds,
  NoteWindowOptions,
  Point,
  WindowDescription,
} from '../../../common/types/system/window';
import { attemptData } from '../../services/attempt';
import type { WindowManager } from '../../services/windows/WindowManager';
import { type ChannelRegistry, type DesktopWindow, getShell } from '../../shell';
import { bringForward } from '../../utils/windows/bringForward';
import { saveWindow } from '../../utils/windows/saveWindows';

/** The channels with which a page controls its own window and asks for others. */
export function registerWindowHandlers(windowManager: WindowManager): void {
  const { channels } = getShell();
  registerOwnWindow(channels, windowManager);
  registerOpening(channels, windowManager);
  registerCompanions(channels, windowManager);
  registerRegistry(channels, windowManager);
}

function registerOwnWindow(channels: ChannelRegistry, windowManager: WindowManager): void {
  channels.handle('window:ready', () => {
    console.log('收到窗口准备就绪通知');
    return true;
  });
  // The sender's window decides whose data is taken, so a page can't ask for another's by id.
  channels.handle('window:get-init-data', ({ window }) => windowManager.takeStartData(window));
  channels.handle('window:minimize', ({ window }) => done(window.minimize()));
  channels.handle('window:maximize', ({ window }) =>
    done(window.isMaximized() ? window.unmaximize() : window.maximize()),
  );
  channels.handle('window:close', async ({ window }) => {
    // Has to be awaited before the close: if the page can't save, this rejects, the page gets the
    // error and its window stays open.
    await saveWindow(window, undefined, { mayStay: true });
    window.close();
    return true;
  });
  channels.handle('window:hide', ({ window }) => done(window.hide()));
  channels.handle('window:show', ({ window }) => done(bringForward(window)));
  channels.handle('window:focus', ({ window }) => done(window.focus()));
  channels.handle('window:toggle-always-on-top', ({ window }) => {
    // The state is read back after the change, and both the push and the answer carry what the
    // window reports, not what was wished for.
    window.setAlwaysOnTop(!window.isAlwaysOnTop());
    const isOnTop = window.isAlwaysOnTop(); // not every system can
    window.send('window:always-on-top-changed', isOnTop);
    return isOnTop;
  });
  channels.handle('window:is-always-on-top', ({ window }) => window.isAlwaysOnTop());
  channels.handle('window:is-maximized', ({ window }) => window.isMaximized());
  channels.handle('window:is-minimized', ({ window }) => window.isMinimized());
  channels.handle('window:is-visible', ({ window }) => window.isVisible());
  channels.handle('window:is-focused', ({ window }) => window.isFocused());
  channels.handle('window:get-bounds', ({ window }) => window.getBounds());
  channels.handle('window:set-bounds', ({ window }, bounds: Bounds) => done(window.setBounds(bounds)));
  channels.handle('window:get-size', ({ window }) => window.getSize());
  channels.handle('window:set-size', ({ window }, width, height) => done(window.setSize(width, height)));
  channels.handle('window:fit-height', ({ window }, height) => fitHeight(window, height));
  channels.handle('window:get-position', ({ window }) => window.getPosition());
  channels.handle('window:set-position', ({ window }, x, y) => done(window.setPosition(x, y)));
  channels.handle('window:toggle-dev-tools', ({ window }) => toggleInspector(window));
}

function registerOpening(channels: ChannelRegistry, windowManager: WindowManager): void {
  // Builds the options anew, so just a complete point and isNew get through. Spreading an
  // undefined point adds nothing, and isNew is true for exactly true, not for other truthy values.
  channels.handle('window:create-note-window', (_sender, noteId, options) =>
    windowManager.createNoteWindow(noteId, { ...readPoint(options), isNew: options?.isNew === true }),
  );
  channels.handle('window:is-note-open', (_sender, noteId) => ({
    success: true,
    isOpen: windowManager.isNoteOpenInWindow(noteId),
  }));
  channels.handle('window:create-todo-window', (_sender, payload) => windowManager.createTodoWindow(payload));
  channels.handle('window:create-widget-window', (_sender, instanceId, options) =>
    windowManager.createWidgetWindow(instanceId, options),
  );
}

function registerCompanions(channels: ChannelRegistry, windowManager: WindowManager): void {
  // The window goes along because the manager later sends the session's actions back to the page
  // that started it.
  channels.handle('window:focus-session-start', ({ window }, session) =>
    windowManager.startFocusSession(session, window),
  );
  channels.handle('window:focus-session-update', (_sender, changes) =>
    windowManager.updateFocusSession(changes),
  );
  channels.handle('window:focus-session-end', () => windowManager.endFocusSession());
  channels.handle('window:focus-session-action', (_sender, action) =>
    windowManager.handleFocusWindowAction(action),
  );
  channels.handle('window:todo-reminder-action', (_sender, action) =>
    windowManager.handleTodoReminderAction(action),
  );
}

function registerRegistry(channels: ChannelRegistry, windowManager: WindowManager): void {
  // Each entry pairs the id with its window; the window object itself stays here and a plain
  // description goes to the page.
  channels.handle('window:get-all', () =>
    [...windowManager.windows].map(([id, window]) => describe(id, window)),
  );
  channels.handle('window:get-by-id', (_sender, id) => {
    const window = windowManager.getWindow(id);
    // An unknown id answers undefined instead of failing.
    return window && describe(id, window);
  });
  channels.handle('window:close-window', (_sender, id) => windowManager.closeWindow(id));
}

function describe(id: string, window: DesktopWindow): WindowDescription {
  // A snapshot from the moment of asking; it doesn't follow the window afterwards.
  return { id, bounds: window.getBounds(), isVisible: window.isVisible(), isFocused: window.isFocused() };
}

/** Where something was dropped. Both coordinates count, or none. */
function readPoint(options?: NoteWindowOptions): Point | undefined {
  if (!options || !('x' in options) || !('y' in options)) return undefined;
  const { x, y } = options;
  // { x: 600, y: 300 } passes, while { x: 600 } was already turned away above and { x: 600, y:
  // '300' } is turned away here.
  return typeof x === 'number' && typeof y === 'number' ? { x, y } : undefined;
}

/** Such a change has no other answer. */
function done(_change: unknown): true {
  // The argument was evaluated before this call, so the change has been made or at least begun. A
  // promise passed in is not awaited: true doesn't mean that it has finished.
  return true;
}

/** Small differences are left alone, or a page and its window would chase each other. */
const TOLERANCE = 3;

/** Makes a small window as high as its content, which pages measure in zoomed units. */
function fitHeight(window: DesktopWindow, height: unknown): boolean {
  // The value comes from a page and may be anything. NaN and Infinity are numbers to typeof, so
  // they need the second check; false tells the page that nothing was fitted.
  if (typeof height !== 'number' || !Number.isFinite(height) || height <= 0) return false;
  const zoom = window.getZoomFactor();
  // A content height of 400 at zoom 1.25 needs a window height of 500.
  const wanted = Math.round(height * zoom);
  const [width, current] = window.getSize();
  // The tolerance grows with the zoom, to 3.75 at 1.25. From 497, a wish for 500 is left alone and
  // one for 506 is carried out. The width is handed back as it was.
  if (Math.abs(wanted - current) > TOLERANCE * zoom) window.setSize(width, wanted);
  // Also true when the difference was small enough to leave the window alone.
  return true;
}

function toggleInspector(window: DesktopWindow): Promise<ResultEnvelope> {
  return attemptData('切换开发者工具', async () => {
    // The state is asked at each call, so an inspector that was opened or closed by other means
    // doesn't put the toggle out of step.
    if (window.isInspectorOpen()) window.closeInspector();
    else window.openInspector();
  });
}
