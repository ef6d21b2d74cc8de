import type { BridgeEvents, EventChannel } from '../../../common/bridge';
import type { PageAction } from '../../../common/pageKeys';
import type { Bounds, Point, Size, SystemAbilities } from '../../../common/types/system/window';
import type { Cancellable, Events, Support } from './events';

export type PageName = 'index' | 'standalone';

export interface WindowOptions extends Size {
  readonly page: PageName;
  readonly query?: Readonly<Record<string, string>>;
  /** Without a position the system places the window. */
  readonly x?: number;
  readonly y?: number;
  readonly minWidth?: number;
  readonly minHeight?: number;
  readonly maxWidth?: number;
  readonly maxHeight?: number;
  readonly title?: string;
  /** Path of a PNG or ICO file. */
  readonly icon?: string;
  /** Shown once its page is painted, unless false: then `show` is the caller's. */
  readonly show?: boolean;
  /** Its page takes what is typed before it has drawn anything of its own, so it counts as painted by its first, empty picture. */
  readonly takesEarlyWords?: boolean;
  readonly frame?: boolean;
  readonly resizable?: boolean;
  readonly movable?: boolean;
  readonly minimizable?: boolean;
  readonly maximizable?: boolean;
  readonly closable?: boolean;
  /** Unless false, a press gives it the keyboard. */
  readonly focusable?: boolean;
  readonly alwaysOnTop?: boolean;
  readonly skipTaskbar?: boolean;
  readonly transparent?: boolean;
  readonly hasShadow?: boolean;
  /** Radius of the rounded outline, 0 for square corners. */
  readonly cornerRadius?: number;
}

/** A key as the keyboard sends it: `key` is compared without regard to case. */
export interface KeyCombination {
  readonly key: string;
  readonly control?: boolean;
  readonly shift?: boolean;
  readonly alt?: boolean;
  readonly meta?: boolean;
  /** What a page may do about it itself. */
  readonly action?: PageAction;
}

export interface RefusedAddress {
  readonly url: string;
  readonly reason: 'window' | 'navigation' | 'redirect';
}

export interface WindowEvents {
  'ready-to-show': [];
  loaded: [];
  'load-failed': [error: Error];
  'page-crashed': [];
  'console-message': [level: 'debug' | 'info' | 'warning' | 'error', text: string];
  show: [];
  hide: [];
  focus: [];
  blur: [];
  move: [];
  resize: [];
  minimize: [];
  restore: [];
  maximize: [];
  unmaximize: [];
  'always-on-top-changed': [isAlwaysOnTop: boolean];
  /** The user, or `close`, wants the window closed. Refusing it keeps the window and its page as they are. */
  close: [event: Cancellable];
  closed: [];
  /** The page wanted a further window or to leave for another address. Web addresses went to the system browser. */
  'address-refused': [refused: RefusedAddress];
  /** A key listed with `holdBackKeys` was pressed and kept from the page. */
  'key-held-back': [key: KeyCombination];
}

/**
 * A window with a page. Setters take effect soon, getters answer at once: they tell the wish last stated until the
 * system reports something else.
 */
export interface DesktopWindow extends Events<WindowEvents> {
  readonly id: number;
  /** Settles when the page has loaded; fails when it cannot. */
  readonly loaded: Promise<void>;
  /** False where the system's own frame stays; pages then leave out their window buttons. */
  readonly isFrameless: boolean;

  show(): void;
  showWithoutFocus(): void;
  hide(): void;
  focus(): void;
  minimize(): Support;
  restore(): void;
  maximize(): void;
  unmaximize(): void;
  /** A request: `close` listeners can refuse it. */
  close(): void;
  /** Asks nobody. */
  destroy(): void;
  reload(): void;

  isDestroyed(): boolean;
  isVisible(): boolean;
  isFocused(): boolean;
  isMinimized(): boolean;
  isMaximized(): boolean;
  isAlwaysOnTop(): boolean;

  getBounds(): Bounds;
  setBounds(bounds: Partial<Bounds>): void;
  /** The bounds outside of maximised and minimised. */
  getNormalBounds(): Bounds;
  getPosition(): readonly [x: number, y: number];
  setPosition(x: number, y: number): void;
  getSize(): readonly [width: number, height: number];
  setSize(width: number, height: number): void;
  getContentSize(): readonly [width: number, height: number];
  setContentSize(width: number, height: number): void;
  setMinimumSize(width: number, height: number): void;

  setTitle(title: string): void;
  setAlwaysOnTop(isOnTop: boolean): Support;
  setAlwaysBelow(isBelow: boolean): Support;
  setSkipTaskbar(isSkipped: boolean): Support;
  setVisibleOnAllWorkspaces(isVisible: boolean): Support;
  setResizable(isResizable: boolean): void;
  setOpacity(opacity: number): Support;
  setCornerRadius(radius: number): Support;
  setIgnoreMouseEvents(isIgnoring: boolean): Support;
  /** Keeps the window where it is when the user shows the desktop. One on top does without. */
  setStayOnDesktop(isStaying: boolean): Support;
  /** Keeps the window out of screenshots and recordings. */
  setContentProtection(isProtected: boolean): Support;

  getZoomFactor(): number;
  setZoomFactor(factor: number): void;

  isInspectorOpen(): boolean;
  openInspector(): void;
  closeInspector(): void;
  holdBackKeys(keys: readonly KeyCombination[]): void;

  /** Pushes an event to the page. Nothing happens when the window is gone. */
  send<Channel extends EventChannel>(channel: Channel, payload: BridgeEvents[Channel]): void;
  /** Reads a value that the page keeps under a global name. */
  readPageValue(name: string, timeoutMs?: number): Promise<unknown>;
  /** Calls a global function of the page with one argument and awaits its answer. Fails with a `PageCallError`. */
  callPage(name: string, argument: unknown, timeoutMs: number): Promise<unknown>;
}

export interface WindowListEvents {
  created: [window: DesktopWindow];
  focus: [window: DesktopWindow];
  blur: [window: DesktopWindow];
  /** What showed the windows died. They come back by themselves, each with a fresh page. */
  interrupted: [];
}

export interface Windows extends Events<WindowListEvents> {
  create(options: WindowOptions): DesktopWindow;
  getAll(): readonly DesktopWindow[];
  getById(id: number): DesktopWindow | undefined;
  getFocused(): DesktopWindow | undefined;
  /** Known once the desktop has started. */
  getAbilities(): Promise<SystemAbilities>;
}

export interface Display {
  readonly id: string;
  readonly bounds: Bounds;
  /** Without task bars and panels. */
  readonly workArea: Bounds;
  readonly scaleFactor: number;
}

export interface Screen {
  getDisplays(): readonly Display[];
  getPrimaryDisplay(): Display;
  getDisplayNearest(point: Point): Display;
  /** The display that holds most of the rectangle. */
  getDisplayMatching(bounds: Bounds): Display;
  /** The same bounds when all of them are in view, else the nearest place and size that are. */
  bringIntoView(bounds: Bounds): Bounds;
  /** Asked of the system at each call; the last known position where it cannot be asked. */
  getPointer(): Promise<Point>;
}
