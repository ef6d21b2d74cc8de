import type { MenuEntry } from '../../protocol';
import type { SystemLibraries } from '../libraries';
import { type MessageWindow, WM_TIMER } from './MessageWindow';

const [GRAYED, CHECKED, POPUP, SEPARATOR] = [0x1, 0x8, 0x10, 0x800];
const [RIGHT_BUTTON, NO_NOTIFY, RETURN_COMMAND] = [0x2, 0x80, 0x100];
const WM_NULL = 0;
const CLOSER = 2;
const CLOSER_MS = 3000;

interface ScreenPoint {
  x: number;
  y: number;
}

/** The icon's menu. */
export class PopupMenu {
  private readonly create: () => number;
  private readonly append: (menu: number, flags: number, item: number, text: string | null) => number;
  private readonly destroy: (menu: number) => number;
  private readonly track: (menu: number, flags: number, x: number, y: number, ...more: unknown[]) => number;
  private readonly end: () => number;
  private readonly readPointer: (point: Partial<ScreenPoint>) => number;
  private readonly bringForward: (window: number) => number;
  private readonly putOffClosing: () => number;
  private readonly stopClosing: () => number;
  private isOpen = false;
  private readonly post: (window: number, message: number, wParam: number, lParam: number) => number;

  constructor(
    { koffi, user32 }: SystemLibraries,
    private readonly window: MessageWindow,
  ) {
    koffi.struct('POINT', { x: 'long', y: 'long' });
    this.create = user32('uintptr CreatePopupMenu()');
    this.append = user32('int AppendMenuW(uintptr, uint, uintptr, str16)');
    this.destroy = user32('int DestroyMenu(uintptr)');
    this.track = user32('int TrackPopupMenuEx(uintptr, uint, int, int, uintptr, void *)');
    this.end = user32('int EndMenu()');
    this.readPointer = user32('int GetCursorPos(_Out_ POINT *)');
    this.bringForward = user32('int SetForegroundWindow(uintptr)');
    this.post = user32('int PostMessageW(uintptr, uint, uintptr, intptr)');

    // A process that exits ends this thread's scripts at once, but waits for the open menu. Then nobody puts off any
    // more that the system closes it.
    const setTimer = user32<(window: number, id: number, time: number, run: unknown) => number>(
      'uintptr SetTimer(uintptr, uintptr, uint, void *)',
    );
    const killTimer = user32<(window: number, id: number) => number>('int KillTimer(uintptr, uintptr)');
    const endMenu = koffi.load('user32.dll').symbol('EndMenu');
    this.putOffClosing = () => setTimer(window.handle, CLOSER, CLOSER_MS, endMenu);
    this.stopClosing = () => killTimer(window.handle, CLOSER);
    window.on(WM_TIMER, () => this.isOpen && this.putOffClosing());
  }

  /** Waits for the user, and answers the number of the chosen item. Messages are heard meanwhile. */
  ask(entries: readonly MenuEntry[]): number | undefined {
    if (this.isOpen) return undefined; // the system shows one at a time
    const { handle } = this.window;
    const point: Partial<ScreenPoint> = {};
    this.readPointer(point);
    const menu = this.build(entries);
    // Otherwise a click elsewhere would not close it.
    this.bringForward(handle);
    const flags = RIGHT_BUTTON | NO_NOTIFY | RETURN_COMMAND;
    this.isOpen = true;
    this.putOffClosing();
    const chosen = this.track(menu, flags, point.x ?? 0, point.y ?? 0, handle, null);
    this.isOpen = false;
    this.stopClosing();
    // Without another message the next menu would close at once.
    this.post(handle, WM_NULL, 0, 0);
    this.destroy(menu);
    return chosen || undefined;
  }

  close(): void {
    this.end();
  }

  /** A menu that is destroyed takes those below it along. */
  private build(entries: readonly MenuEntry[]): number {
    const menu = this.create();
    for (const entry of entries) {
      if (entry.type === 'separator') this.append(menu, SEPARATOR, 0, null);
      else if (entry.type === 'submenu') {
        this.append(menu, POPUP, this.build(entry.entries), toText(entry.label));
      } else {
        const flags = (entry.isEnabled ? 0 : GRAYED) | (entry.isChecked ? CHECKED : 0);
        this.append(menu, flags, entry.id, toText(entry.label, entry.accelerator));
      }
    }
    return menu;
  }
}

/** A single "&" would underline the letter after it; what follows a tab stands at the right edge. */
function toText(label: string, accelerator?: string): string {
  const text = label.replaceAll('&', '&&');
  return accelerator ? `${text}\t${accelerator.replace(/^(CmdOrCtrl|CommandOrControl)\b/, 'Ctrl')}` : text;
}
