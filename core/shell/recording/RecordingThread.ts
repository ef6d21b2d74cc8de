/*
 * Plays the desktop's side of the command protocol in memory. Most commands are first noted in
 * calls, then change the stored state of a window, and report sends the whole new state out
 * through emit. The public fields set what the desktop claims to have, such as a tray, free
 * shortcuts or a pointer position, and can be changed between commands. A window has a state from
 * openWindow until closeWindow; commands for other ids are still recorded but report no state.
 */
import type { Bounds, Point } from '../../../common/types/system/window';
import type { DesktopCommands, Emit, WindowSpec, WindowState } from '../thread/protocol';
import type { Remote } from '../thread/rpc';
import type { Display } from '../types';

/**
 * The work area is 40 pixels shorter than the screen, 1040 against 1080, so code that confuses the
 * two gets different numbers.
 */
export const ONE_DISPLAY: Display = {
  id: 'main',
  bounds: { x: 0, y: 0, width: 1920, height: 1080 },
  workArea: { x: 0, y: 0, width: 1920, height: 1040 },
  scaleFactor: 1,
};

/** What the desktop was told, in order: the command and its arguments. */
type Recorded = readonly [command: keyof DesktopCommands, ...args: unknown[]];

/** A desktop without a screen that does what it is told at once, reports it, and remembers it. */
export class RecordingThread implements Remote<DesktopCommands> {
  readonly calls: Recorded[] = [];
  /**
   * Accelerators that count as held by somebody else. Registering adds nothing here, so the same
   * shortcut can be registered twice with success.
   */
  readonly takenShortcuts = new Set<string>();
  hasShortcuts = true;
  pointer: Point = { x: 0, y: 0 };
  clipboardText = '';
  clipboardImage?: Uint8Array;
  hasTray = true;

  private readonly states = new Map<number, WindowState>();

  constructor(private readonly emit: Emit) {}

  async start(): Promise<never> {
    throw new Error('The recording desktop has nothing to start');
  }

  async stop(): Promise<void> {
    this.calls.push(['stop']);
  }

  /**
   * Emits in a fixed order: the first state, pageLoaded, then the state after showing if the
   * window shows when painted, and pagePainted last. In that case calls holds a showWindow entry
   * right after openWindow, though nobody outside sent it.
   */
  async openWindow(spec: WindowSpec): Promise<void> {
    this.calls.push(['openWindow', spec]);
    // Without a position the window lies at 100, 100, so a size of 800 by 600 gives bounds from
    // 100, 100 to 900, 700.
    const position = spec.position ?? { x: 100, y: 100 };
    this.states.set(spec.id, {
      bounds: { ...position, width: spec.size.width, height: spec.size.height },
      isVisible: false,
      isFocused: false,
      isMinimized: false,
      isMaximized: false,
      isAlwaysOnTop: spec.look.isAlwaysOnTop,
    });
    this.report(spec.id, {});
    this.emit('pageLoaded', { id: spec.id });
    if (spec.showsWhenPainted) await this.showWindow(spec.id, true);
    this.emit('pagePainted', { id: spec.id });
  }

  async showWindow(id: number, withFocus: boolean): Promise<void> {
    this.calls.push(['showWindow', id, withFocus]);
    // The former holder reports its loss before this window reports its gain, so no listener sees
    // two focused windows.
    if (withFocus) this.takeFocus(id);
    // Showing without focus takes none away: a window that had it before keeps it.
    this.report(id, { isVisible: true, isFocused: withFocus || this.states.get(id)?.isFocused });
  }

  async hideWindow(id: number): Promise<void> {
    this.calls.push(['hideWindow', id]);
    // The focus goes to no other window; after this, none may have it.
    this.report(id, { isVisible: false, isFocused: false });
  }

  async focusWindow(id: number): Promise<void> {
    this.calls.push(['focusWindow', id]);
    this.takeFocus(id);
    this.report(id, { isFocused: true });
  }

  async minimizeWindow(id: number): Promise<void> {
    this.calls.push(['minimizeWindow', id]);
    this.report(id, { isMinimized: true, isFocused: false });
  }

  async restoreWindow(id: number): Promise<void> {
    this.calls.push(['restoreWindow', id]);
    this.report(id, { isMinimized: false });
  }

  async maximizeWindow(id: number): Promise<void> {
    this.calls.push(['maximizeWindow', id]);
    this.report(id, { isMaximized: true });
  }

  async unmaximizeWindow(id: number): Promise<void> {
    this.calls.push(['unmaximizeWindow', id]);
    this.report(id, { isMaximized: false });
  }

  async setWindowBounds(id: number, change: Partial<Bounds>): Promise<void> {
    this.calls.push(['setWindowBounds', id, change]);
    const bounds = this.states.get(id)?.bounds;
    // Fields missing from the change keep their value: a width of 900 for a window 800 by 600 at
    // 100, 100 leaves it 900 by 600 at the same place.
    if (bounds) this.report(id, { bounds: { ...bounds, ...change } });
  }

  async changeWindowLook(...args: Parameters<DesktopCommands['changeWindowLook']>): Promise<void> {
    this.calls.push(['changeWindowLook', ...args]);
    const [id, { isAlwaysOnTop }] = args;
    // The spread in report would write an undefined over the flag, so a change that does not
    // mention it must stop here.
    if (isAlwaysOnTop !== undefined) this.report(id, { isAlwaysOnTop });
  }

  async closeWindow(id: number): Promise<void> {
    this.calls.push(['closeWindow', id]);
    // Closing the same window again is recorded, but windowClosed goes out just once, because
    // delete finds nothing the second time.
    if (this.states.delete(id)) this.emit('windowClosed', { id });
  }

  async setWindowLimits(...args: Parameters<DesktopCommands['setWindowLimits']>): Promise<void> {
    this.calls.push(['setWindowLimits', ...args]);
  }

  async setWindowTitle(id: number, title: string): Promise<void> {
    this.calls.push(['setWindowTitle', id, title]);
  }

  async reloadPage(id: number): Promise<void> {
    this.calls.push(['reloadPage', id]);
  }

  async setPageZoom(id: number, factor: number): Promise<void> {
    this.calls.push(['setPageZoom', id, factor]);
  }

  async openInspector(id: number): Promise<void> {
    this.calls.push(['openInspector', id]);
  }

  async closeInspector(id: number): Promise<void> {
    this.calls.push(['closeInspector', id]);
  }

  async getNativeHandle(): Promise<undefined> {}

  async keepDialog(): Promise<void> {}

  async getPointer(): Promise<Point> {
    return this.pointer;
  }

  async readClipboardText(): Promise<string> {
    return this.clipboardText;
  }

  async writeClipboardText(text: string): Promise<void> {
    // Text and image are kept apart: writing one leaves the other as it was. Neither goes into
    // calls.
    this.clipboardText = text;
  }

  async readClipboardImage(): Promise<Uint8Array | undefined> {
    return this.clipboardImage;
  }

  async writeClipboardImage(png: Uint8Array): Promise<void> {
    this.clipboardImage = png;
  }

  async registerShortcut(accelerator: string): Promise<boolean | undefined> {
    this.calls.push(['registerShortcut', accelerator]);
    // Three answers: true for a free shortcut, false for a taken one, undefined when the desktop
    // has no shortcuts at all.
    return this.hasShortcuts ? !this.takenShortcuts.has(accelerator) : undefined;
  }

  async unregisterShortcut(accelerator: string): Promise<void> {
    this.calls.push(['unregisterShortcut', accelerator]);
  }

  async showNotification(...args: Parameters<DesktopCommands['showNotification']>): Promise<boolean> {
    this.calls.push(['showNotification', ...args]);
    return true;
  }

  async showTray(...args: Parameters<DesktopCommands['showTray']>): Promise<boolean> {
    this.calls.push(['showTray', ...args]);
    return this.hasTray;
  }

  async isTrayShown(): Promise<boolean> {
    return this.hasTray;
  }

  async changeTray(...args: Parameters<DesktopCommands['changeTray']>): Promise<void> {
    this.calls.push(['changeTray', ...args]);
  }

  async removeTray(): Promise<void> {
    this.calls.push(['removeTray']);
  }

  async getKeyringKey(): Promise<Uint8Array | undefined> {
    return undefined;
  }

  async watchTheme(): Promise<boolean> {
    return false;
  }

  /** One window at most has the focus. */
  private takeFocus(id: number): void {
    // report replaces the value under a key the map already has, which does not disturb the loop.
    for (const [other, state] of this.states) {
      if (other !== id && state.isFocused) this.report(other, { isFocused: false });
    }
  }

  private report(id: number, change: Partial<WindowState>): void {
    const before = this.states.get(id);
    if (!before) return;
    // A new object each time, so states emitted earlier keep the values they had then.
    const state = { ...before, ...change };
    this.states.set(id, state);
    this.emit('windowState', { id, state });
  }
}
