/*
 * Finds windows by class or title and sends mouse and key events through user32, which go wherever
 * the pointer or the focus is. An instance comes from come, which loads the libraries before the
 * private constructor binds the functions. A tray action reads the place of the tray window, moves
 * the pointer there and sends the button changes; choosing an entry first opens the menu this way,
 * then looks for the menu's window.
 */
import { setTimeout as sleep } from 'node:timers/promises';
import { loadSystemLibraries, type SystemLibraries } from '../../../core/shell/thread/win32/libraries';

interface Rectangle {
  readonly left: number;
  readonly top: number;
  readonly right: number;
  readonly bottom: number;
}

type Call = (...args: (number | string | object | null)[]) => number;

/**
 * Each flag is one change of a button, so a click takes two of them and a double click four.
 */
const [LEFT_DOWN, LEFT_UP, RIGHT_DOWN, RIGHT_UP] = [0x2, 0x4, 0x8, 0x10];
const KEY_UP = 0x2;

/** Plays the user from inside Windows: with the tray that Wine shows as a window of its own, and with the keyboard. */
export class User {
  private readonly find: Call;
  private readonly isVisible: Call;
  private readonly getPlace: Call;
  private readonly point: Call;
  private readonly button: Call;
  private readonly key: Call;

  private constructor({ koffi, user32 }: SystemLibraries) {
    // Gives koffi the name RECT, which the declaration of GetWindowRect below uses, so it has to
    // come first.
    koffi.struct('RECT', { left: 'long', top: 'long', right: 'long', bottom: 'long' });
    this.find = user32('uintptr FindWindowW(str16, str16)');
    this.isVisible = user32('int IsWindowVisible(uintptr)');
    this.getPlace = user32('int GetWindowRect(uintptr, _Out_ RECT *)');
    this.point = user32('int SetCursorPos(int, int)');
    this.button = user32('void mouse_event(uint32, uint32, uint32, uint32, uintptr)');
    this.key = user32('void keybd_event(uint8, uint8, uint32, uintptr)');
  }

  static async come(): Promise<User> {
    return new User(await loadSystemLibraries());
  }

  /** Also windows that nobody sees. */
  hasWindow(title: string): boolean {
    return this.find(null, title) !== 0;
  }

  async doubleClickTray(): Promise<void> {
    await this.clickTray(LEFT_DOWN, LEFT_UP, LEFT_DOWN, LEFT_UP);
  }

  /** Answers false when no menu opens. */
  async openTrayMenu(): Promise<boolean> {
    await this.clickTray(RIGHT_DOWN, RIGHT_UP);
    // Up to 40 pauses of 50 ms, about two seconds, for the menu to appear.
    for (let tries = 0; tries < 40 && !this.findMenu(); tries++) await sleep(50);
    return this.findMenu() !== 0;
  }

  /** Does nothing when no menu opens. */
  async chooseLastFromTray(): Promise<void> {
    if (!(await this.openTrayMenu())) return;
    const menu: Partial<Rectangle> = {};
    this.getPlace(this.findMenu(), menu);
    // Ten pixels above the lower edge lies the last entry. With left 200 and bottom 500 the
    // pointer goes to 230, 490.
    this.point((menu.left ?? 0) + 30, (menu.bottom ?? 0) - 10);
    for (const change of [LEFT_DOWN, LEFT_UP]) this.button(change, 0, 0, 0, 0);
  }

  /** By their numbers in the system. */
  press(...keys: number[]): void {
    for (const key of keys) this.key(key, 0, 0, 0);
    // Released in the opposite order: Control, Shift, N go down, then N, Shift, Control come up.
    // The reversal changes only the array of this call.
    for (const key of keys.reverse()) this.key(key, 0, KEY_UP, 0);
  }

  private findMenu(): number {
    // This is the class that Windows gives to menus. A hidden one does not count, and where none
    // is found the answer is 0 as well.
    const menu = this.find('#32768', null);
    return this.isVisible(menu) ? menu : 0;
  }

  /** Hits the first icon. */
  private async clickTray(...changes: number[]): Promise<void> {
    const place: Partial<Rectangle> = {};
    // Without a limit: the call gives 0 until the tray window exists.
    while (!this.getPlace(this.find(null, 'Wine System Tray'), place)) await sleep(50);
    this.point((place.left ?? 0) + 10, (place.bottom ?? 0) - 12);
    for (const change of changes) this.button(change, 0, 0, 0, 0);
  }
}
