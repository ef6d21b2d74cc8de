/*
 * Steers one browser window on an X11 desktop and reports what becomes of it. Calls store a wish
 * in the helpers for properties, states, placement and shape, which pass it to the X server or the
 * window manager. X events, and a timer after most wishes, start a fresh read; while the window is
 * shown and managed, what is read replaces the stored wishes, and the result goes to `report`.
 * `where` decides which path a call takes: a held or hidden window mostly gathers wishes, and
 * mapping it writes them out before the window appears and repeats the states afterwards.
 */
import type { Event } from 'x11';
import type { Bounds, Point } from '../../../../../common/types/system/window';
import type { SizeLimits, WindowLook, WindowSpec, WindowState } from '../../protocol';
import type { Colour, NativeWindow } from '../../windowSystem';
import type { AtomName } from '../atoms';
import { gather } from '../gather';
import { findStart, followPointer, type PixelPoint, readPointer } from '../input/pointer';
import {
  floatingProperty,
  framelessProperty,
  noKeyboardProperty,
  numberProperty,
  textProperty,
  titleProperties,
} from '../properties';
import { dragByManager, MOVE } from './dragByManager';
import type { HeldWindow } from './HeldWindow';
import { iconProperty } from './icon';
import { KeptProperties } from './KeptProperties';
import { keepInFront } from './keepInFront';
import { Placement } from './Placement';
import { type WindowFacts, WindowReader } from './WindowReader';
import { WindowShape } from './WindowShape';
import { WindowStates } from './WindowStates';
import type { WindowTools } from './WindowTools';

const REPORT_PAUSE_MS = 8;
/** What the window manager refuses makes no event, so some time after a wish the state is told in any case. */
const WISH_PATIENCE_MS = 250;
const ICONIC = 3;
const FROM_PROGRAM = 1;
const FROM_USER = 2;
const FIRST_BUTTON = 1;
const ALL_DESKTOPS = 0xffffffff;
const OPAQUE = 0xffffffff;
/** So far the pointer moves before a held title bar takes a window out of maximised. */
const PULL_DISTANCE = 8;

/** A window of the browser, caught before it was shown. */
export class X11Window implements NativeWindow {
  readonly handle: number;
  private readonly properties: KeptProperties;
  private readonly states: WindowStates;
  private readonly placement: Placement;
  private readonly shape: WindowShape;
  private readonly reader: WindowReader;
  private readonly stops: readonly (() => void)[];

  private readonly reportSoon = gather(REPORT_PAUSE_MS, () => this.reportState());
  private readonly reportLater = gather(WISH_PATIENCE_MS, () => this.reportState());

  /**
   * Follows this class's own calls, not X events, so a minimised window still counts as 'shown'.
   * Once shown, a window never becomes 'held' again.
   */
  private where: 'held' | 'hidden' | 'shown' | 'gone' = 'held';
  private isOnAllWorkspaces = false;
  /** Of several presses that a busy page tells at once, only the last can still hold the window. */
  private presses = 0;

  constructor(
    private readonly tools: WindowTools,
    private readonly held: HeldWindow,
    spec: WindowSpec,
    private readonly report: (state: WindowState) => void,
  ) {
    const { connection } = tools;
    const window = held.id;
    this.handle = window;
    this.properties = new KeptProperties(connection, window);
    this.states = new WindowStates(connection, window);
    // Writes size hints through `properties` while it is being constructed, so that object has to
    // exist first.
    this.placement = new Placement(tools, window, this.properties, spec);
    this.shape = new WindowShape(tools, window, spec);
    this.reader = new WindowReader(connection, window);

    // Two strings, instance and class, each ended by a zero byte. Written directly and not through
    // `properties`, so it is not put back if it changes later.
    connection.write(window, textProperty('WM_CLASS', 'STRING', 'zezar\0Zezar\0'));
    if (spec.isFrameless) this.properties.set(framelessProperty());
    if (spec.leavesKeyboard) this.properties.set(noKeyboardProperty());
    if (spec.look.isOffTaskbar) this.properties.set(floatingProperty((name) => connection.toAtom(name)));
    this.setTitle(spec.title);
    const icon = spec.icon && iconProperty(spec.icon);
    if (icon) this.properties.set(icon);
    // The window is still held, so the states and the workspace flag are only remembered here;
    // `map` writes them out.
    this.changeLook(spec.look);

    // The active window is a property of the root window, so a change of focus is not heard on the
    // window itself.
    this.stops = [
      connection.listen(window, (event) => this.hear(event)),
      connection.listen(connection.root, (event) => {
        if (this.isChange(event, '_NET_ACTIVE_WINDOW')) this.reportSoon();
      }),
    ];
    this.reportSoon();
  }

  show(withFocus: boolean): void {
    // A window that is already shown may be minimised. Without focus, mapping it again brings it
    // back; with focus, that is left to the activation request.
    if (this.where !== 'shown') this.map(withFocus);
    else if (!withFocus) this.restore();
    if (withFocus) this.focus();
    this.reportLater();
  }

  hide(): void {
    // A window still held must stay 'held', or its first `show` would map it without releasing it
    // from the holder.
    if (this.where !== 'shown') return;
    this.where = 'hidden';
    // Ends the messages to the window manager but keeps the wishes, so the next `map` can announce
    // them again.
    this.states.rest();
    this.tools.connection.withdraw(this.handle);
    this.reportLater();
  }

  focus(): void {
    this.tools.connection.tellManager(this.handle, '_NET_ACTIVE_WINDOW', [FROM_USER, 0, 0]);
  }

  minimize(): void {
    this.tools.connection.tellManager(this.handle, 'WM_CHANGE_STATE', [ICONIC]);
    this.reportLater();
  }

  restore(): void {
    // Not for a hidden window: it would appear without the properties and states that `map`
    // prepares.
    if (this.where === 'shown') this.tools.connection.X.MapWindow(this.handle);
    this.reportLater();
  }

  maximize(): void {
    this.states.set('maximized', true);
    this.reportLater();
  }

  unmaximize(): void {
    this.states.set('maximized', false);
    this.reportLater();
  }

  setBounds(bounds: Partial<Bounds>): void {
    this.placement.setBounds(bounds);
    this.reportLater();
  }

  setLimits(limits: SizeLimits): void {
    this.placement.setLimits(limits);
  }

  setTitle(title: string): void {
    for (const property of titleProperties(title)) this.properties.set(property);
  }

  changeLook(look: Partial<WindowLook>): void {
    const { isAlwaysOnTop, isAlwaysBelow, isOffTaskbar, isOnAllWorkspaces, opacity, isResizable } = look;
    if (isAlwaysOnTop !== undefined) this.states.set('above', isAlwaysOnTop);
    if (isAlwaysBelow !== undefined) this.states.set('below', isAlwaysBelow);
    if (isOffTaskbar !== undefined) this.states.set('offTaskbar', isOffTaskbar);
    if (isOnAllWorkspaces !== undefined) void this.setOnAllWorkspaces(isOnAllWorkspaces);
    if (isResizable !== undefined) this.placement.setResizable(isResizable);
    if (opacity !== undefined) {
      // Scales 0 to 1 onto the full 32-bit range, after clamping: 0.5 becomes 2147483648, and 1.4
      // counts as 1 and becomes 0xffffffff.
      const value = Math.round(Math.max(0, Math.min(1, opacity)) * OPAQUE);
      this.properties.set(numberProperty('_NET_WM_WINDOW_OPACITY', 'CARDINAL', [value]));
    }
    this.shape.change(look);
  }

  followPointer(pressed?: Point): void {
    const { scale } = this.tools;
    const press = pressed && { x: scale.toPixels(pressed.x), y: scale.toPixels(pressed.y) };
    // If press 2 arrives while press 1 is still being followed, the callbacks of press 1 find 1
    // !== 2 and do nothing more.
    const number = ++this.presses;
    if (this.tools.isUnderWayland) {
      this.letManagerMove(number, press).catch(() => {}); // the X server has gone
      return;
    }
    // Read once at the press, because `unmaximize` changes the stored state at once.
    const wasMaximized = this.states.has('maximized');
    let move: ((pointer: PixelPoint) => void) | undefined;
    followPointer(this.tools.connection, press, (pointer, start) => {
      if (number !== this.presses) return;
      // The first pointer that counts fixes the grip, later ones only move the window. From a
      // maximised window, a pull of 5 by 6 pixels (about 7.8) is still ignored, while 6 by 6
      // (about 8.5) releases it. `startMove` must run before the next report, while the placement
      // still holds the maximised width from which it works out the shrinking.
      if (!move) {
        const distance = Math.hypot(pointer.x - start.x, pointer.y - start.y);
        if (wasMaximized && distance < PULL_DISTANCE) return;
        if (wasMaximized) this.unmaximize();
        move = this.placement.startMove(start);
      }
      move(pointer);
    }).catch(() => {}); // the X server has gone, and every window with it
  }

  keepDialog(processId: number): void {
    keepInFront(this.tools.connection, this.handle, processId);
  }

  hearsKeys(areHeard: boolean): void {
    this.tools.hearingPages.set(this.handle, areHeard);
  }

  setGround({ red, green, blue }: Colour): void {
    // The first byte counts in a window that can be see-through.
    const backgroundPixel = ((0xff << 24) | (red << 16) | (green << 8) | blue) >>> 0;
    this.tools.connection.X.ChangeWindowAttributes(this.handle, { backgroundPixel });
  }

  forget(): void {
    // Comes first so that a read still under way finds the window gone and reports nothing.
    this.where = 'gone';
    this.hearsKeys(false);
    for (const stop of this.stops) stop();
    this.properties.forget();
    this.shape.forget();
  }

  private hear(event: Event): void {
    if (event.name === 'ConfigureNotify') {
      this.shape.fit(event);
      // Only before the first showing. Later sizes may come from the user or the window manager,
      // and insisting would undo them.
      if (this.where === 'held') this.placement.insist(event);
    }
    if (event.name === 'MapNotify') this.shape.apply();
    if (event.name === 'ShapeNotify') this.shape.restore(event);
    const isNewState = this.isChange(event, '_NET_WM_STATE');
    // GNOME passes over the opacity until the window is on the screen, and tells the state once more then.
    if (isNewState) this.properties.repeat('_NET_WM_WINDOW_OPACITY');
    // Of the property changes only the state counts; otherwise each title or size hint written
    // here would cause another report.
    if (event.name !== 'PropertyNotify' || isNewState) this.reportSoon();
  }

  private isChange(event: Event, name: AtomName): boolean {
    return event.name === 'PropertyNotify' && event.atom === this.tools.connection.toAtom(name);
  }

  private map(withFocus: boolean): void {
    const { connection } = this.tools;
    // Zero keeps the focus where it is. The browser's own value, or an old zero, must not decide.
    if (withFocus) connection.remove(this.handle, '_NET_WM_USER_TIME');
    else connection.write(this.handle, numberProperty('_NET_WM_USER_TIME', 'CARDINAL', [0]));
    if (this.isOnAllWorkspaces) {
      connection.write(this.handle, numberProperty('_NET_WM_DESKTOP', 'CARDINAL', [ALL_DESKTOPS]));
    } else connection.remove(this.handle, '_NET_WM_DESKTOP');
    this.states.prepare(this.isOnAllWorkspaces);
    const corner = this.placement.prepare();
    // Properties and hints are in place by now, since the window manager reads them when the
    // window is mapped. Only the first showing goes through the holder.
    if (this.where === 'held') this.held.release(corner);
    else connection.X.MapWindow(this.handle);
    this.where = 'shown';
    this.states.confirm();
  }

  /** It also snaps the window to the edges, and lets it go past them. */
  private async letManagerMove(number: number, press?: PixelPoint): Promise<void> {
    const { connection } = this.tools;
    const start = findStart(await readPointer(connection), press);
    // Reading the pointer takes a round trip, and a newer press may have come meanwhile.
    if (number !== this.presses) return;
    await dragByManager(connection, this.handle, MOVE, start, () => this.releaseInBrowser());
  }

  /** The browser holds the pointer until the button is up, which it is not told when the window manager has it. */
  private releaseInBrowser(): void {
    const outside = { x: -1, y: -1, rootx: -1, rooty: -1 };
    const release = { name: 'ButtonRelease', wid: this.handle, keycode: FIRST_BUTTON, ...outside } as const;
    // With an empty event mask, the X server delivers the event to the client that created the
    // window, which is the browser.
    this.tools.connection.X.SendEvent(this.handle, false, 0, release);
  }

  private async setOnAllWorkspaces(isOn: boolean): Promise<void> {
    const wasOn = this.isOnAllWorkspaces;
    this.isOnAllWorkspaces = isOn;
    // For a window not shown the flag is enough, as `map` writes the desktop from it.
    if (this.where !== 'shown' || wasOn === isOn) return;
    const { connection } = this.tools;
    const [current = 0] = await connection
      .readNumbers(connection.root, '_NET_CURRENT_DESKTOP')
      .catch(() => []); // the X server has gone
    // Reads the flag again after the wait. If it was turned off and on quickly, both calls then
    // send the last wish.
    const desktop = this.isOnAllWorkspaces ? ALL_DESKTOPS : current;
    connection.tellManager(this.handle, '_NET_WM_DESKTOP', [desktop, FROM_PROGRAM]);
  }

  private async reportState(): Promise<void> {
    // A failed read means that the window has gone, so there is nothing to report.
    const facts = await this.reader.read().catch(() => undefined);
    if (facts && this.where !== 'gone') this.report(this.learn(facts));
  }

  private learn({ area, isManaged, isActive, isMinimized, states }: WindowFacts): WindowState {
    const isVisible = this.where === 'shown';
    // Otherwise the wishes are all that is.
    if (isVisible && isManaged) {
      // States before placement: a window maximised from 800 by 600 must already count as
      // maximised, or its full-screen area would replace the normal one. Facts about a hidden
      // window are not learned, since its cleared states would erase the wishes.
      this.states.learn(states);
      this.placement.learn(area, this.states.has('maximized'));
    }
    const isMaximized = this.states.has('maximized');
    this.shape.setMaximized(isMaximized);
    return {
      bounds: this.placement.bounds,
      isVisible,
      isFocused: isActive && isVisible && !isMinimized,
      isMinimized: isMinimized && isVisible,
      isMaximized,
      isAlwaysOnTop: this.states.has('above'),
    };
  }
}
