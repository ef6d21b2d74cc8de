import type { Bounds, Point } from '../../../common/types/system/window';
import type { Display } from '../types/windows';

/**
 * What the core and the desktop thread say to each other. The thread never blocks, so it can answer the browser and
 * the window system within milliseconds; the core may be busy with the database meanwhile.
 *
 * Commands are called on the thread (see `rpc.ts`) and answered there, events go the other way.
 */

export interface StartOptions {
  readonly userDataFolder: string;
  /** Where the core serves the pages. */
  readonly port: number;
  /** Opens the door of that server; given to the browser through the pipe, never on a command line. */
  readonly cookie: { readonly name: string; readonly value: string };
  readonly isHeadless: boolean;
  /** The language of the pages, such as "zh-CN"; the browser chooses when it is missing. */
  readonly locale?: string;
  /** The built script that runs in every frame inside a page. */
  readonly frameScript: string;
  /** Lets a test drive the pages. */
  readonly debuggingPort?: number;
}

export interface StartAnswer {
  /** "headless" when no display can be reached, whatever was asked for. */
  readonly mode: 'windows' | 'headless';
  readonly abilities: WindowAbilities;
  readonly displays: readonly Display[];
  /** Of the browser, where a process that exits would wait for one that hangs. */
  readonly browserId?: number;
}

/** What this system can do with windows. What it cannot is answered "unsupported" by the shell. */
export interface WindowAbilities {
  readonly frameless: boolean;
  readonly hide: boolean;
  readonly minimize: boolean;
  readonly alwaysOnTop: boolean;
  readonly alwaysBelow: boolean;
  readonly skipTaskbar: boolean;
  readonly allWorkspaces: boolean;
  readonly opacity: boolean;
  readonly outline: boolean;
  readonly clickThrough: boolean;
  readonly desktopLayer: boolean;
}

/** How a window lies among the others and what it lets through. Changed field by field. */
export interface WindowLook {
  readonly isAlwaysOnTop: boolean;
  readonly isAlwaysBelow: boolean;
  readonly isOffTaskbar: boolean;
  readonly isOnAllWorkspaces: boolean;
  /** 0 to 1, of the whole window. */
  readonly opacity: number;
  /** Radius of the rounded outline, 0 for square corners. */
  readonly cornerRadius: number;
  readonly letsClicksThrough: boolean;
  /** When the user shows the desktop. One on top does without. */
  readonly staysOnDesktop: boolean;
  readonly isResizable: boolean;
}

export interface SizeLimits {
  readonly minWidth?: number;
  readonly minHeight?: number;
  readonly maxWidth?: number;
  readonly maxHeight?: number;
}

export interface WindowSpec {
  /** The window's number in the whole program. */
  readonly id: number;
  /** Full address of its page. Its path begins with `/w/<token>/`, and the token tells the window from all others. */
  readonly address: string;
  readonly token: string;
  readonly title: string;
  readonly icon?: string;
  readonly isFrameless: boolean;
  readonly size: { readonly width: number; readonly height: number };
  /** Without it the system places the window. */
  readonly position?: Point;
  readonly limits: SizeLimits;
  readonly look: WindowLook;
  /** A press of its buttons leaves the keyboard where it is. */
  readonly leavesKeyboard?: boolean;
  /** Unless it is hidden before. The desktop does it by itself: the core may be busy with what the page has asked for. */
  readonly showsWhenPainted?: boolean;
  /** Its first picture may be empty. */
  readonly takesEarlyWords?: boolean;
}

/** What the system reports about a window, always whole. */
export interface WindowState {
  readonly bounds: Bounds;
  readonly isVisible: boolean;
  readonly isFocused: boolean;
  readonly isMinimized: boolean;
  readonly isMaximized: boolean;
  readonly isAlwaysOnTop: boolean;
}

/** Each takes the window's id first. A window that has gone is no error: nothing happens. */
export interface WindowCommands {
  /** Opens the window hidden; settles once it stands and can be shown. Its page may still load. */
  openWindow(spec: WindowSpec): void;
  showWindow(id: number, withFocus: boolean): void;
  hideWindow(id: number): void;
  focusWindow(id: number): void;
  minimizeWindow(id: number): void;
  restoreWindow(id: number): void;
  maximizeWindow(id: number): void;
  unmaximizeWindow(id: number): void;
  setWindowBounds(id: number, bounds: Partial<Bounds>): void;
  setWindowLimits(id: number, limits: SizeLimits): void;
  setWindowTitle(id: number, title: string): void;
  changeWindowLook(id: number, look: Partial<WindowLook>): void;
  /** For good: the page is not asked. */
  closeWindow(id: number): void;
  reloadPage(id: number): void;
  setPageZoom(id: number, factor: number): void;
  openInspector(id: number): void;
  closeInspector(id: number): void;
  /** What the system's own dialogs attach themselves to, where it knows windows by number. */
  getNativeHandle(id: number): number | undefined;
  /** For dialogs that don't attach themselves. */
  keepDialog(id: number, processId: number): void;
}

interface ScreenCommands {
  getPointer(): Point;
}

export interface ClipboardCommands {
  readClipboardText(): string;
  writeClipboardText(text: string): void;
  readClipboardImage(): Uint8Array | undefined;
  writeClipboardImage(png: Uint8Array): void;
}

export interface ShortcutCommands {
  /**
   * False when the key is taken or unknown, nothing where no key can be system-wide. One that `isLeftToPages` is heard by
   * the page that has the focus; "outside" says that this works, and that only the rest is heard here.
   */
  registerShortcut(accelerator: string, isLeftToPages?: boolean): boolean | 'outside' | undefined;
  unregisterShortcut(accelerator: string): void;
}

export interface NotificationSpec {
  readonly id: number;
  readonly title: string;
  readonly body: string;
  readonly icon?: string;
  readonly isSilent: boolean;
}

export interface NotificationCommands {
  /** False when the system shows none. */
  showNotification(notification: NotificationSpec): boolean;
}

/** A menu as it travels: a click comes back as the item's number. */
export type MenuEntry =
  | { readonly type: 'separator' }
  | {
      readonly type: 'item';
      readonly id: number;
      readonly label: string;
      readonly accelerator?: string;
      readonly isEnabled: boolean;
      readonly isChecked?: boolean;
    }
  | { readonly type: 'submenu'; readonly label: string; readonly entries: readonly MenuEntry[] };

export interface PixelPicture {
  readonly width: number;
  readonly height: number;
  /** Red, green, blue, alpha. */
  readonly pixels: Uint8Array;
}

export interface TraySpec {
  readonly icon: PixelPicture;
  readonly toolTip: string;
  readonly menu: readonly MenuEntry[];
}

export interface TrayCommands {
  /** Any panel gets the icon, also one that starts later. False where the system never has one. */
  showTray(tray: TraySpec): boolean;
  /** Whether a panel shows the icon at this moment. */
  isTrayShown(): boolean;
  changeTray(change: Partial<TraySpec>): void;
  removeTray(): void;
}

export interface KeyringCommands {
  /** The program's own random key, kept by the system's keyring and made there at the first call. Nothing without one. */
  getKeyringKey(): Uint8Array | undefined;
}

export interface ThemeCommands {
  /** Whether the user prefers dark colours; `theme` events follow when that changes. */
  watchTheme(): boolean;
}

export interface DesktopCommands
  extends WindowCommands,
    ScreenCommands,
    ClipboardCommands,
    ShortcutCommands,
    NotificationCommands,
    TrayCommands,
    KeyringCommands,
    ThemeCommands {
  start(options: StartOptions): StartAnswer;
  /** Ends the browser and every helper process, and lets go of the window system. */
  stop(): void;
}

export interface DesktopEvents {
  /** For a window that the system could not take: it can do less than the others. Told while it opens. */
  windowAbilities: { readonly id: number; readonly abilities: WindowAbilities };
  windowState: { readonly id: number; readonly state: WindowState };
  /** The user wants it closed. It has been refused already: the core decides what happens. */
  closeRequested: { readonly id: number };
  /** The window is gone, whoever closed it. */
  windowClosed: { readonly id: number };
  pageLoaded: { readonly id: number };
  /** Its first picture stands: showing it now flashes nothing. */
  pagePainted: { readonly id: number };
  pageFailed: { readonly id: number; readonly error: string };
  pageCrashed: { readonly id: number };
  consoleMessage: {
    readonly id: number;
    readonly level: 'debug' | 'info' | 'warning' | 'error';
    readonly text: string;
  };
  /** A further window that the page wanted. */
  windowRefused: { readonly id: number; readonly url: string };
  displaysChanged: { readonly displays: readonly Display[] };
  shortcutPressed: { readonly accelerator: string };
  notificationClicked: { readonly id: number };
  trayClicked: { readonly isDouble: boolean };
  menuItemClicked: { readonly id: number };
  themeChanged: { readonly isDark: boolean };
  /** Windows: the user signs out or shuts down, and the system waits a few seconds for the program to save. */
  sessionEnds: Readonly<Record<string, never>>;
  /** Windows: the clock was set, or the computer has come into another time zone. */
  clockChanged: Readonly<Record<string, never>>;
  /** The browser process died. All its windows are gone with it. */
  browserExited: { readonly wasExpected: boolean };
}

export type Emit = <Name extends keyof DesktopEvents>(event: Name, payload: DesktopEvents[Name]) => void;
