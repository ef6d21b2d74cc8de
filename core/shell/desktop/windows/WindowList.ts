/*
 * Creates windows under rising ids, holds them in one map until they are forgotten, and leads the
 * desktop's events to the window they name. The windows get one shared surroundings object,
 * through which they read the current held-back keys and take themselves off the map. Focus and
 * blur of single windows are emitted again from here, with the window as argument. The display
 * methods and `reopenAll` hand one call on to each window in the map.
 */
import { EventEmitter } from 'node:events';
import type { SystemAbilities } from '../../../../common/types/system/window';
import type { DesktopEvents } from '../../thread/protocol';
import type {
  DesktopWindow,
  Display,
  KeyCombination,
  WindowListEvents,
  WindowOptions,
  Windows,
} from '../../types';
import { ShellWindow, type WindowSurroundings } from './ShellWindow';

/** All windows of the program, and the way of the desktop's news to each of them. */
export class WindowList extends EventEmitter<WindowListEvents> implements Windows {
  private readonly windows = new Map<number, ShellWindow>();
  private readonly surroundings: WindowSurroundings;
  private heldBackKeys: readonly KeyCombination[] = [];
  private lastId = 0;

  constructor(
    surroundings: Omit<WindowSurroundings, 'forget' | 'getHeldBackKeys'>,
    private readonly lastClosed: () => void,
  ) {
    super();
    this.surroundings = {
      ...surroundings,
      // A function rather than the array itself: `holdBackKeys` replaces the array, and a window
      // that had kept the old one would miss the change.
      getHeldBackKeys: () => this.heldBackKeys,
      forget: (window) => this.forget(window),
    };
  }

  create(options: WindowOptions): DesktopWindow {
    this.lastId++;
    const window = new ShellWindow(this.lastId, options, this.surroundings);
    // Entered before `created` is emitted, so that a listener already finds the window through
    // `getById` and `getAll`.
    this.windows.set(window.id, window);
    window.on('focus', () => this.emit('focus', window));
    window.on('blur', () => this.emit('blur', window));
    // One that closes while it has the keyboard reports no blur.
    window.on('closed', () => this.emit('blur', window));
    this.emit('created', window);
    return window;
  }

  getAll(): readonly ShellWindow[] {
    // A copy, so a window that closes while a caller walks the list does not change the list under
    // it.
    return [...this.windows.values()];
  }

  getById(id: number): ShellWindow | undefined {
    return this.windows.get(id);
  }

  getFocused(): DesktopWindow | undefined {
    return this.getAll().find((window) => window.isFocused());
  }

  async getAbilities(): Promise<SystemAbilities> {
    const { frameless, opacity, clickThrough } = await this.surroundings.abilities;
    return { frameless, opacity, clickThrough, contentProtection: false }; // see `setContentProtection`
  }

  /** Keeps these keys from every page, beside those of each window. */
  holdBackKeys(keys: readonly KeyCombination[]): void {
    // Stored before the loop, so that a window that asks `getHeldBackKeys` during its call gets
    // the new keys.
    this.heldBackKeys = keys;
    for (const window of this.windows.values()) window.passHeldBackKeys();
  }

  /** Every window comes back where it was. */
  reopenAll(): void {
    // Listeners run to their end before the first window reopens, because `emit` is synchronous.
    this.emit('interrupted');
    for (const window of this.windows.values()) window.reopen();
  }

  /** Each window remembers where it was, to go back there with the display. */
  displayLeaves(before: readonly Display[]): void {
    for (const window of this.windows.values()) window.displayLeaves(before);
  }

  displayReturns(): void {
    for (const window of this.windows.values()) window.displayReturns();
  }

  /** Every window comes back within reach, also one that is hidden. */
  displayGone(before: readonly Display[]): void {
    for (const window of this.windows.values()) window.displayGone(before);
  }

  hear<Name extends keyof DesktopEvents>(event: Name, payload: DesktopEvents[Name]): void {
    // The cast ties name and payload together as one union, which lets `pass` narrow the payload
    // by comparing the name.
    const news = { event, payload } as News;
    if (!('id' in news.payload)) return;
    // An id that is no longer in the map, such as that of a forgotten window, gives undefined and
    // the event is dropped.
    const window = this.windows.get(news.payload.id);
    if (window) pass(news, window);
  }

  private forget(window: ShellWindow): void {
    this.windows.delete(window.id);
    // Counted after the delete: of two windows, the first to go leaves a size of 1 and nothing
    // happens, the second leaves 0 and `lastClosed` runs.
    if (this.windows.size === 0) this.lastClosed();
  }
}

type News = {
  [Name in keyof DesktopEvents]: { readonly event: Name; readonly payload: DesktopEvents[Name] };
}[keyof DesktopEvents];

/**
 * An event that carries an id but matches no branch is ignored.
 */
function pass({ event, payload }: News, window: ShellWindow): void {
  if (event === 'windowAbilities') window.abilitiesReported(payload.abilities);
  else if (event === 'windowState') window.stateReported(payload.state);
  else if (event === 'closeRequested') window.close();
  else if (event === 'windowClosed') window.finish();
  else if (event === 'pagePainted') window.pagePainted();
  else if (event === 'pageLoaded') window.pageLoaded();
  else if (event === 'pageFailed') window.pageFailed(new Error(payload.error));
  else if (event === 'pageCrashed') window.emit('page-crashed');
  else if (event === 'consoleMessage') window.emit('console-message', payload.level, payload.text);
  else if (event === 'windowRefused') window.emit('address-refused', { url: payload.url, reason: 'window' });
}
