import type { TraySpec } from '../../protocol';
import type { SystemLibraries } from '../libraries';
import { IconDrawer } from './IconDrawer';
import type { MessageWindow } from './MessageWindow';
import { PopupMenu } from './PopupMenu';

interface TrayHooks {
  clicked(isDouble: boolean): void;
  /** With the number of an item in the menu. */
  chosen(id: number): void;
}

const [ADD, MODIFY, DELETE, SET_FOCUS, SET_VERSION] = [0, 1, 2, 3, 4];
const [WITH_MESSAGE, WITH_ICON, WITH_TIP, SHOW_TIP] = [1, 2, 4, 0x80];
/** With it the keyboard can ask for the menu too. */
const VERSION = 4;
const TIP_LENGTH = 128;

const WM_TRAY = 0x8002;
const [WM_CONTEXTMENU, WM_LBUTTONUP, WM_LBUTTONDBLCLK] = [0x7b, 0x202, 0x203];

/** The program's icon in the notification area. */
export class TrayIcon {
  private spec?: TraySpec;
  private icon = 0;
  private endsDoubleClick = false;
  private readonly tell: (action: number, more?: object) => boolean;
  private readonly drawer: IconDrawer;
  private readonly menu: PopupMenu;

  constructor(
    libraries: SystemLibraries,
    window: MessageWindow,
    private readonly hooks: TrayHooks,
  ) {
    this.tell = declareNotifyIcon(libraries, window.handle);
    this.drawer = new IconDrawer(libraries);
    this.menu = new PopupMenu(libraries, window);
    window.on(WM_TRAY, (_place, news) => this.hear(news & 0xffff));
    // The task bar has started anew, or the display has another scale.
    window.onNamed('TaskbarCreated', () => this.redraw());
  }

  /** A task bar that starts later gets the icon too. */
  show(spec: TraySpec): boolean {
    this.spec = spec;
    this.redraw();
    return true;
  }

  change(change: Partial<TraySpec>): void {
    if (!this.spec) return;
    this.spec = { ...this.spec, ...change };
    if (change.icon) this.redraw();
    else if (change.toolTip !== undefined) this.put();
  }

  /** A task bar that was busy may have missed it, so this also puts it there. */
  isShown(): boolean {
    return this.spec !== undefined && this.put();
  }

  remove(): void {
    if (!this.spec) return;
    this.spec = undefined;
    this.menu.close();
    this.tell(DELETE);
    this.drawer.forget(this.icon);
    this.icon = 0;
  }

  private redraw(): void {
    if (!this.spec) return;
    const old = this.icon;
    this.icon = this.drawer.draw(this.spec.icon);
    this.put();
    if (old) this.drawer.forget(old);
  }

  /** False when there is no task bar that takes it. */
  private put(): boolean {
    const look = {
      flags: WITH_MESSAGE | WITH_ICON | WITH_TIP | SHOW_TIP,
      message: WM_TRAY,
      icon: this.icon,
      toolTip: this.spec?.toolTip.slice(0, TIP_LENGTH - 1),
    };
    if (this.tell(MODIFY, look)) return true;
    return this.tell(ADD, look) && this.tell(SET_VERSION, { version: VERSION });
  }

  private hear(news: number): void {
    if (news === WM_CONTEXTMENU) this.openMenu();
    if (news === WM_LBUTTONDBLCLK) this.hooks.clicked(true);
    // The button goes up twice in a double click.
    if (news === WM_LBUTTONUP && !this.endsDoubleClick) this.hooks.clicked(false);
    this.endsDoubleClick = news === WM_LBUTTONDBLCLK;
  }

  private openMenu(): void {
    if (!this.spec) return;
    const { menu } = this.spec;
    const chosen = this.menu.ask(menu);
    if (chosen === undefined) this.tell(SET_FOCUS);
    // The numbers of a menu that has changed meanwhile mean something else.
    else if (this.spec?.menu === menu) this.hooks.chosen(chosen);
  }
}

/** Every call names the icon by its window. */
function declareNotifyIcon({ koffi, shell32 }: SystemLibraries, window: number): TrayIcon['tell'] {
  const text = (length: number) => koffi.array('char16_t', length, 'String');
  const IconData = koffi.struct('NOTIFYICONDATAW', {
    ...{ size: 'uint32', window: 'uintptr', id: 'uint', flags: 'uint', message: 'uint', icon: 'uintptr' },
    ...{ toolTip: text(TIP_LENGTH), state: 'uint32', stateMask: 'uint32', info: text(256), version: 'uint' },
    ...{ infoTitle: text(64), infoFlags: 'uint32', guid: koffi.array('uint8', 16), balloonIcon: 'uintptr' },
  });
  const notify = shell32<(action: number, data: object) => number>(
    'int Shell_NotifyIconW(uint32, NOTIFYICONDATAW *)',
  );
  const icon = { size: koffi.sizeof(IconData), window, id: 1 };
  return (action, more) => notify(action, { ...icon, ...more }) !== 0;
}
