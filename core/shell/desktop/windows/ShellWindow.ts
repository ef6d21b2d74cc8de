/*
 * Represents one window on the core's side and turns method calls into commands for the desktop
 * thread. A wish changes the local answer at once and is then queued behind the opening of the
 * window and all earlier wishes. Reports of the thread come in through the methods that tell of
 * states, pages and displays; they replace the local answer and cause most events. What is needed
 * to open the window again, such as title, look, limits and normal bounds, is kept here, so that
 * `reopen()` can restore it. After `finish()` the window counts as destroyed.
 */
import { EventEmitter } from 'node:events';
import type { BridgeEvents, EventChannel } from '../../../../common/bridge';
import type { Bounds } from '../../../../common/types/system/window';
import { makeCancellable } from '../../cancellable';
import type { PageServer } from '../../server/PageServer';
import type {
  DesktopCommands,
  SizeLimits,
  WindowAbilities,
  WindowLook,
  WindowState,
} from '../../thread/protocol';
import type { Remote } from '../../thread/rpc';
import {
  type DesktopWindow,
  type Display,
  type KeyCombination,
  PageCallError,
  type Screen,
  type Support,
  type WindowEvents,
  type WindowOptions,
} from '../../types';
import { areaInView } from '../areas';
import { FormerPlace } from './FormerPlace';
import { fitPrimary, holdLimits, holdToDisplays, leaveEdge } from './holdToDisplays';
import { differences } from './windowChanges';

/** A busy window manager is this late with what it was asked for, and until then reports tell of before. */
const WISH_PATIENCE_MS = 5000;

/**
 * Shared by `show()` and by the first painting, after which the desktop shows the window without a
 * command.
 */
const SHOWN = { isVisible: true, isMinimized: false, isFocused: true } as const;

/** What every window needs of the shell around it. */
export interface WindowSurroundings {
  readonly thread: Remote<DesktopCommands>;
  readonly server: PageServer;
  readonly screen: Pick<Screen, 'getDisplays' | 'bringIntoView'>;
  /** Known once the desktop has started; windows may be created before. */
  readonly abilities: Promise<WindowAbilities>;
  /** Those that no page may see. */
  readonly getHeldBackKeys: () => readonly KeyCombination[];
  /**
   * Called once for each window, by `finish()`.
   */
  readonly forget: (window: ShellWindow) => void;
}

/**
 * The core's side of a window. The desktop thread does the work; this side keeps what was wished and reported last, so
 * that questions are answered at once.
 */
export class ShellWindow extends EventEmitter<WindowEvents> implements DesktopWindow {
  /**
   * Settles once: fulfilled when the page has loaded and opening is over, rejected when loading
   * fails or the window goes first.
   */
  readonly loaded: Promise<void>;
  /**
   * Follows the options at first; `open()` corrects it once the abilities are known.
   */
  isFrameless: boolean;

  /**
   * The last report with newer wishes laid over it; the questions are answered from here.
   */
  private current: WindowState;
  /**
   * Only what the desktop told. Events come from comparing two reports, so a wish alone causes
   * none of them.
   */
  private reported: WindowState;
  private hasReport = false;
  /**
   * The bounds outside the maximised state; the window is also opened with them.
   */
  private normalBounds: Bounds;
  private readonly formerPlace = new FormerPlace();
  /**
   * The last bounds asked for while not maximised, needed when reports come late.
   */
  private wishedBounds?: { readonly bounds: Bounds; readonly time: number };
  /**
   * As asked for, not yet held to the displays, so that a larger display can give the full limits
   * back.
   */
  private limits: SizeLimits;
  private look: WindowLook;
  private title: string;
  private abilities?: WindowAbilities;
  private zoom = 1;
  private isInspected = false;
  private heldBackKeys: readonly KeyCombination[] = [];
  /**
   * Set once and never taken back.
   */
  private isGone = false;
  private shallShowWhenPainted: boolean;
  /**
   * While false, the system chooses the place. A wish for x or y sets it, and so does reopening.
   */
  private hasPosition: boolean;
  /**
   * Set within the promise's executor, which runs at once, so it is there before `open()` can
   * fail.
   */
  private settleLoading!: { resolve(): void; reject(error: Error): void };
  /** Wishes wait for the window to stand, and keep their order. */
  private standing: Promise<unknown>;
  /**
   * Never rejects, because `open()` passes its errors to `pageFailed()`.
   */
  private opened: Promise<void>;

  constructor(
    readonly id: number,
    private readonly options: WindowOptions,
    private readonly around: WindowSurroundings,
  ) {
    super();
    this.isFrameless = options.frame === false;
    this.shallShowWhenPainted = options.show !== false;
    this.hasPosition = options.x !== undefined && options.y !== undefined;
    this.title = options.title ?? 'Zezar';
    const displays = around.screen.getDisplays();
    const { width, height } = options;
    const held = this.hasPosition ? holdToDisplays(options, displays) : fitPrimary(options, displays);
    // The held values come last, so they win over the raw size and the zeros.
    this.normalBounds = leaveEdge({ x: 0, y: 0, width, height, ...held }, displays);
    this.limits = {
      minWidth: options.minWidth,
      minHeight: options.minHeight,
      maxWidth: options.maxWidth,
      maxHeight: options.maxHeight,
    };
    this.look = {
      isAlwaysOnTop: options.alwaysOnTop ?? false,
      isAlwaysBelow: false,
      isOffTaskbar: options.skipTaskbar ?? false,
      isOnAllWorkspaces: false,
      opacity: 1,
      cornerRadius: options.cornerRadius ?? 0,
      letsClicksThrough: false,
      staysOnDesktop: false,
      isResizable: options.resizable ?? true,
    };
    // An assumed state, with which the first real report is compared.
    this.reported = {
      bounds: this.normalBounds,
      isVisible: false,
      isFocused: false,
      isMinimized: false,
      isMaximized: false,
      isAlwaysOnTop: this.look.isAlwaysOnTop,
    };
    this.current = this.reported;

    this.loaded = new Promise((resolve, reject) => {
      this.settleLoading = { resolve, reject };
    });
    this.loaded.catch(() => {}); // 'load-failed' tells it too; nobody has to wait for this promise
    // Runs only to its first wait before the constructor goes on, so the creator can still add
    // listeners or destroy the window.
    this.opened = this.open();
    this.standing = this.opened;
  }

  /** Opens the window, or opens it once more after the browser died with all its windows. */
  private async open(): Promise<void> {
    try {
      this.abilities = await this.around.abilities;
      // The window may have been destroyed during the wait; then the server must not admit it any
      // more.
      if (this.isGone) return;
      this.isFrameless = this.options.frame === false && this.abilities.frameless;
      const { id, options, isFrameless } = this;
      const admitted = this.around.server.admitWindow({
        windowId: id,
        page: options.page,
        query: options.query ?? {},
        isFrameless,
        canStayOnTop: this.abilities.alwaysOnTop,
      });
      // The server has to know the window before it gets its keys, and both happen before the
      // thread opens the page.
      this.passHeldBackKeys();
      // Reads title, bounds, limits and look only now, so wishes made during the wait are already
      // contained. They are still sent afterwards, as they stand in the queue.
      await this.around.thread.openWindow({
        id,
        ...admitted,
        title: this.title,
        icon: options.icon,
        isFrameless,
        size: this.normalBounds,
        position: this.hasPosition ? this.normalBounds : undefined,
        limits: this.heldLimits,
        look: this.look,
        leavesKeyboard: options.focusable === false,
        showsWhenPainted: this.shallShowWhenPainted,
        takesEarlyWords: options.takesEarlyWords,
      });
    } catch (error) {
      this.pageFailed(error instanceof Error ? error : new Error(String(error)));
    }
  }

  /**
   * Starts from the last known state instead of the options. The window opens with its normal
   * bounds and is maximised afterwards, so that it can still return to them. The zoom is sent
   * separately because the opening command does not carry it.
   */
  reopen(): void {
    if (this.isGone) return;
    const { isVisible, isMaximized } = this.current;
    this.hasPosition = true;
    this.shallShowWhenPainted = isVisible;
    this.opened = this.open();
    // A new queue: later wishes wait for this opening, not for the one before.
    this.standing = this.opened;
    if (isMaximized) this.maximize();
    if (this.zoom !== 1) this.setZoomFactor(this.zoom);
  }

  // What the desktop thread reports

  abilitiesReported(abilities: WindowAbilities): void {
    this.abilities = abilities;
  }

  /**
   * Takes over the whole report before any event is emitted, so that listeners already read the
   * new state. A late report can thereby undo a wished answer until the next one corrects it.
   */
  stateReported(state: WindowState): void {
    if (this.isGone) return;
    const before = this.reported;
    const isFirst = !this.hasReport;
    this.hasReport = true;
    this.reported = state;
    this.current = state;
    this.learnNormalBounds(state);
    const changes = differences(before, state);
    // Notes the place from before the move, since the window manager may have moved the window
    // away from a display whose loss is not known yet.
    if (changes.includes('move')) this.formerPlace.moved(before.bounds);
    for (const event of changes) this.emit(event);
    if (before.isAlwaysOnTop !== state.isAlwaysOnTop) {
      // The look follows the system, so `isAlwaysOnTop()` tells what holds and not what was
      // wished.
      this.look = { ...this.look, isAlwaysOnTop: state.isAlwaysOnTop };
      // At first it only tells what the system has made of the wish.
      if (!isFirst) this.emit('always-on-top-changed', state.isAlwaysOnTop);
    }
  }

  /**
   * Has to come before `displayGone()`: this remembers the old place, the other notes where the
   * window was brought instead.
   */
  displayLeaves(before: readonly Display[]): void {
    this.formerPlace.displayLeaves(this.current.bounds, before);
  }

  /**
   * Nothing happens while the old place is not in view again as far as it was, or when the window
   * has been moved since.
   */
  displayReturns(): void {
    const place = this.formerPlace.displayReturns(this.current.bounds, this.around.screen.getDisplays());
    if (!place) return;
    if (!this.current.isMaximized) {
      this.setBounds(place);
      return;
    }
    // It fills the display on which it lies without that.
    const { normalBounds } = this;
    // `unmaximize()` must come first: `setBounds()` records normal bounds only while the window
    // does not count as maximised. The remembered place is of no use here, as it is the area that
    // the maximised window filled.
    this.unmaximize();
    this.setBounds(normalBounds);
    this.maximize();
  }

  /** It may also only have become smaller. What the user had moved out of view before stays there. */
  displayGone(before: readonly Display[]): void {
    const { bounds, isMaximized } = this.current;
    this.tellLimits();
    // Removes a listener from an earlier loss, so that at most one is waiting.
    this.off('unmaximize', this.comeIntoView);
    // In view for now, but it will go back to where it was before.
    if (isMaximized) this.once('unmaximize', this.comeIntoView);
    else if (areaInView(bounds, this.around.screen.getDisplays()) < areaInView(bounds, before)) {
      // Only a window that lost visible area is moved.
      this.comeIntoView();
    }
    // Comes last, because `setBounds()` has changed the current bounds by then. Later they are
    // compared with this place to see whether the user has moved the window.
    this.formerPlace.settled(this.current.bounds);
  }

  pagePainted(): void {
    // Emitted first: a listener that hides or destroys the window here keeps it from being noted
    // as shown.
    this.emit('ready-to-show');
    if (!this.shallShowWhenPainted || this.isGone) return;
    this.shallShowWhenPainted = false;
    this.change(SHOWN); // by the desktop itself
  }

  pageLoaded(): void {
    // By then it is also known what the window can do.
    void this.opened.then(() => this.settleLoading.resolve());
    this.emit('loaded');
  }

  pageFailed(error: Error): void {
    // Without effect once `loaded` has settled, but the event is emitted all the same.
    this.settleLoading.reject(error);
    if (!this.isGone) this.emit('load-failed', error);
  }

  /** The window has gone, whoever closed it. */
  finish(): void {
    // `destroy()` and the desktop's news can both lead here, and only the first may count.
    if (this.isGone) return;
    this.isGone = true;
    this.current = { ...this.current, isVisible: false, isFocused: false };
    // Matters only when loading has not settled yet.
    this.settleLoading.reject(new Error('The window was closed before its page had loaded'));
    this.around.server.dismissWindow(this.id);
    this.around.forget(this);
    this.emit('closed');
  }

  // Wishes

  show(): void {
    this.change(SHOWN);
    this.tell((thread) => thread.showWindow(this.id, true));
  }

  showWithoutFocus(): void {
    // The focus stays as it was last known.
    this.change({ isVisible: true });
    this.tell((thread) => thread.showWindow(this.id, false));
  }

  hide(): void {
    // If the opening command has not been sent yet, it will no longer ask to show the window after
    // painting.
    this.shallShowWhenPainted = false;
    this.change({ isVisible: false, isFocused: false });
    this.tell((thread) => thread.hideWindow(this.id));
  }

  focus(): void {
    // Changes no answer in advance; `isFocused()` waits for the report.
    this.tell((thread) => thread.focusWindow(this.id));
  }

  minimize(): Support {
    // Before the abilities are known the wish is accepted and queued.
    if (this.abilities && !this.abilities.minimize) return 'unsupported';
    this.change({ isMinimized: true, isFocused: false });
    this.tell((thread) => thread.minimizeWindow(this.id));
    return 'done';
  }

  restore(): void {
    this.change({ isMinimized: false });
    this.tell((thread) => thread.restoreWindow(this.id));
  }

  maximize(): void {
    if (this.options.maximizable === false) return;
    this.change({ isMaximized: true });
    this.tell((thread) => thread.maximizeWindow(this.id));
  }

  unmaximize(): void {
    this.change({ isMaximized: false });
    this.tell((thread) => thread.unmaximizeWindow(this.id));
  }

  /**
   * Listeners have to refuse before they return, since the event is emitted synchronously.
   * `destroy()` skips both the question and the `closable` option.
   */
  close(): void {
    if (this.isGone || this.options.closable === false) return;
    const event = makeCancellable();
    this.emit('close', event);
    if (!event.defaultPrevented) this.destroy();
  }

  destroy(): void {
    if (this.isGone) return;
    this.tell((thread) => thread.closeWindow(this.id));
    // Does not wait for the thread: 'closed' is emitted while the command is still in the queue.
    this.finish();
  }

  reload(): void {
    this.tell((thread) => thread.reloadPage(this.id));
  }

  // Questions

  isDestroyed(): boolean {
    return this.isGone;
  }

  isVisible(): boolean {
    return this.current.isVisible;
  }

  isFocused(): boolean {
    return this.current.isFocused;
  }

  isMinimized(): boolean {
    return this.current.isMinimized;
  }

  isMaximized(): boolean {
    return this.current.isMaximized;
  }

  isAlwaysOnTop(): boolean {
    return this.look.isAlwaysOnTop;
  }

  // Place and size

  getBounds(): Bounds {
    return this.current.bounds;
  }

  /**
   * Takes any part of the bounds and leaves the rest: with 10, 20, 400, 300, a wish for x 50 and
   * width 500 gives 50, 20, 500, 300.
   */
  setBounds(wish: Partial<Bounds>): void {
    const change = holdToDisplays(wish, this.around.screen.getDisplays());
    const bounds = { ...this.current.bounds, ...change };
    this.change({ bounds });
    // The bounds of a maximised window say nothing about those it will return to.
    if (!this.current.isMaximized) {
      this.normalBounds = bounds;
      this.wishedBounds = { bounds, time: performance.now() };
    }
    if (change.x !== undefined || change.y !== undefined) this.hasPosition = true;
    // Sends only what was asked for, so that a new size does not also set an older position.
    this.tell((thread) => thread.setWindowBounds(this.id, change));
  }

  getNormalBounds(): Bounds {
    return this.normalBounds;
  }

  getPosition(): readonly [number, number] {
    return [this.current.bounds.x, this.current.bounds.y];
  }

  setPosition(x: number, y: number): void {
    this.setBounds({ x, y });
  }

  getSize(): readonly [number, number] {
    return [this.current.bounds.width, this.current.bounds.height];
  }

  setSize(width: number, height: number): void {
    this.setBounds({ width, height });
  }

  // The program's windows have no frame of their own, so the page fills them.
  getContentSize(): readonly [number, number] {
    return this.getSize();
  }

  setContentSize(width: number, height: number): void {
    this.setSize(width, height);
  }

  setMinimumSize(minWidth: number, minHeight: number): void {
    // The maximum stays as it was.
    this.limits = { ...this.limits, minWidth, minHeight };
    this.tellLimits();
  }

  // Look

  setTitle(title: string): void {
    // Kept for a later opening as well.
    this.title = title;
    this.tell((thread) => thread.setWindowTitle(this.id, title));
  }

  setAlwaysOnTop(isAlwaysOnTop: boolean): Support {
    return this.changeLook({ isAlwaysOnTop }, 'alwaysOnTop');
  }

  setAlwaysBelow(isAlwaysBelow: boolean): Support {
    return this.changeLook({ isAlwaysBelow }, 'alwaysBelow');
  }

  setSkipTaskbar(isOffTaskbar: boolean): Support {
    return this.changeLook({ isOffTaskbar }, 'skipTaskbar');
  }

  setVisibleOnAllWorkspaces(isOnAllWorkspaces: boolean): Support {
    return this.changeLook({ isOnAllWorkspaces }, 'allWorkspaces');
  }

  setResizable(isResizable: boolean): void {
    // Depends on no ability, hence no answer about support.
    this.changeLook({ isResizable });
  }

  setOpacity(opacity: number): Support {
    return this.changeLook({ opacity }, 'opacity');
  }

  setCornerRadius(cornerRadius: number): Support {
    return this.changeLook({ cornerRadius }, 'outline');
  }

  setIgnoreMouseEvents(letsClicksThrough: boolean): Support {
    return this.changeLook({ letsClicksThrough }, 'clickThrough');
  }

  setStayOnDesktop(staysOnDesktop: boolean): Support {
    return this.changeLook({ staysOnDesktop }, 'desktopLayer');
  }

  setContentProtection(): Support {
    return 'unsupported'; // no system lets another program's window be kept out of pictures
  }

  // The page

  getZoomFactor(): number {
    return this.zoom;
  }

  setZoomFactor(factor: number): void {
    this.zoom = factor;
    this.tell((thread) => thread.setPageZoom(this.id, factor));
  }

  isInspectorOpen(): boolean {
    // Tells what was last asked for here; no report changes it.
    return this.isInspected;
  }

  openInspector(): void {
    this.isInspected = true;
    this.tell((thread) => thread.openInspector(this.id));
  }

  closeInspector(): void {
    this.isInspected = false;
    this.tell((thread) => thread.closeInspector(this.id));
  }

  holdBackKeys(keys: readonly KeyCombination[]): void {
    this.heldBackKeys = keys;
    this.passHeldBackKeys();
  }

  /**
   * Passes the window's own keys together with the shared ones, which are asked for anew each
   * time. A change of the shared keys therefore needs another call.
   */
  passHeldBackKeys(): void {
    this.around.server.holdBackKeys(this.id, [...this.heldBackKeys, ...this.around.getHeldBackKeys()]);
  }

  send<Channel extends EventChannel>(channel: Channel, payload: BridgeEvents[Channel]): void {
    // Dropped silently once the window has gone, unlike the two calls below, which reject. It goes
    // straight to the server and does not wait in the queue of wishes.
    if (!this.isGone) this.around.server.push(this.id, channel, payload);
  }

  async readPageValue(name: string, timeoutMs = 5000): Promise<unknown> {
    this.requirePage();
    return this.around.server.readPageValue(this.id, name, timeoutMs);
  }

  async callPage(name: string, argument: unknown, timeoutMs: number): Promise<unknown> {
    this.requirePage();
    return this.around.server.callPage(this.id, name, argument, timeoutMs);
  }

  /**
   * A property and not a method, so that `once` and `off` get the very same function and `this`
   * stays bound.
   */
  private readonly comeIntoView = (): void => {
    const { bounds } = this.current;
    const place = this.around.screen.bringIntoView(bounds);
    // Compared by identity: when the same object comes back, nothing has to move and no wish is
    // sent.
    if (place !== bounds) this.setBounds(leaveEdge(place, this.around.screen.getDisplays()));
  };

  /** Wishes are carried out in their order: a window that is maximised now had the bounds that were asked for before. */
  private learnNormalBounds({ bounds, isMaximized, isMinimized }: WindowState): void {
    const { wishedBounds } = this;
    const isFresh = wishedBounds && performance.now() - wishedBounds.time < WISH_PATIENCE_MS;
    // Say 50, 60 was wished and the window then maximised, but a late report still tells of 10,
    // 20. That report sets the normal bounds back, and the maximised one, if it comes within 5000
    // ms of the wish, restores 50, 60. Bounds of a minimised window are not taken over.
    if (isMaximized && isFresh) this.normalBounds = wishedBounds.bounds;
    else if (!isMaximized && !isMinimized) this.normalBounds = bounds;
  }

  private get heldLimits(): SizeLimits {
    return holdLimits(this.limits, this.around.screen.getDisplays());
  }

  private tellLimits(): void {
    // The limits are worked out when the command's turn comes, so they fit the displays of that
    // moment.
    this.tell((thread) => thread.setWindowLimits(this.id, this.heldLimits));
  }

  private requirePage(): void {
    // Both callers are async, so this reaches them as a rejected promise.
    if (this.isGone) throw new PageCallError('closed', 'The window is closed');
  }

  /** Answers hold from now on; the system's report may correct them. */
  private change(state: Partial<WindowState>): void {
    this.current = { ...this.current, ...state };
  }

  private changeLook(look: Partial<WindowLook>, needed?: keyof WindowAbilities): Support {
    // As long as the abilities are unknown, the wish passes and is answered with 'done'. A refused
    // wish leaves the look untouched.
    if (needed && this.abilities && !this.abilities[needed]) return 'unsupported';
    this.look = { ...this.look, ...look };
    this.tell((thread) => thread.changeWindowLook(this.id, look));
    return 'done';
  }

  /**
   * Puts a command at the end of the queue. The failure is caught within the chain, so one failed
   * command is logged and the next still runs; the caller learns nothing of it.
   */
  private tell(wish: (thread: Remote<DesktopCommands>) => Promise<unknown>): void {
    const standing = this.standing;
    this.standing = standing
      .then(() => wish(this.around.thread))
      .catch((error) => console.warn(`[Shell] 窗口操作失败:`, error));
  }
}
