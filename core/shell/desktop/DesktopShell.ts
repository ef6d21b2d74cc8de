import { isOwnAddress } from '../../../common/addresses';
import type { PageServer } from '../server/PageServer';
import type { DesktopCommands, DesktopEvents, StartAnswer, WindowAbilities } from '../thread/protocol';
import type { Remote } from '../thread/rpc';
import type {
  ChannelRegistry,
  Clipboard,
  Dialogs,
  Display,
  MenuItem,
  Network,
  PagePrinter,
  Pictures,
  Program,
  Shell,
  SystemHandover,
  Tray,
  TrayOptions,
} from '../types';
import { isCovered } from './areas';
import { DesktopNotifications } from './DesktopNotifications';
import { DesktopScreen } from './DesktopScreen';
import { DesktopShortcuts } from './DesktopShortcuts';
import { DesktopTheme } from './DesktopTheme';
import { DesktopTray } from './DesktopTray';
import { KeyedStorage } from './secrets/KeyedStorage';
import { WindowList } from './windows/WindowList';

/** A display that goes often comes back at once, as with a docking station. Until then no window moves for it. */
const DISPLAY_PATIENCE_MS = 2000;

/** What the shell is made of. Tests put doubles in their places. */
interface ShellParts {
  readonly program: Program;
  readonly thread: Remote<DesktopCommands>;
  readonly server: PageServer;
  readonly channels: ChannelRegistry;
  readonly dialogs: Dialogs;
  readonly system: SystemHandover;
  readonly network: Network;
  readonly pictures: Pictures;
  readonly printer: PagePrinter;
  readonly lastWindowClosed: () => void;
}

/** The desktop as the core sees it: one place that hands wishes to the desktop thread and its news to whom they concern. */
export class DesktopShell implements Shell {
  readonly isPresent = true;
  readonly windows: WindowList;
  readonly screen: DesktopScreen;
  readonly shortcuts: DesktopShortcuts;
  readonly notifications: DesktopNotifications;
  readonly theme = new DesktopTheme();
  readonly secureStorage = new KeyedStorage();
  readonly clipboard: Clipboard;

  private tray?: DesktopTray;
  private losing?: NodeJS.Timeout;
  private knowAbilities!: (abilities: WindowAbilities) => void;

  constructor(private readonly parts: ShellParts) {
    const { thread, server } = parts;
    const abilities = new Promise<WindowAbilities>((resolve) => {
      this.knowAbilities = resolve;
    });
    this.screen = new DesktopScreen(thread);
    this.windows = new WindowList({ thread, server, abilities, screen: this.screen }, parts.lastWindowClosed);
    this.shortcuts = new DesktopShortcuts({
      thread,
      isMac: parts.program.platform === 'darwin',
      holdInWindows: (keys) => this.windows.holdBackKeys(keys),
    });
    this.notifications = new DesktopNotifications(thread);
    this.clipboard = {
      readText: () => thread.readClipboardText(),
      writeText: (text) => thread.writeClipboardText(text),
      readImage: () => thread.readClipboardImage(),
      writeImage: (png) => thread.writeClipboardImage(png),
    };

    server.on('address-refused', (id, refused) => this.windows.getById(id)?.emit('address-refused', refused));
    server.on('key-held-back', (id, key) => {
      if (!this.shortcuts.pressedInWindow(key)) this.windows.getById(id)?.emit('key-held-back', key);
    });
    this.windows.on('created', (window) => {
      window.on('address-refused', ({ url }) => this.openInBrowser(url));
    });
  }

  get program(): Program {
    return this.parts.program;
  }

  get channels(): ChannelRegistry {
    return this.parts.channels;
  }

  get addresses(): PageServer['addresses'] {
    return this.parts.server.addresses;
  }

  get dialogs(): Dialogs {
    return this.parts.dialogs;
  }

  get system(): SystemHandover {
    return this.parts.system;
  }

  get network(): Network {
    return this.parts.network;
  }

  get pictures(): Pictures {
    return this.parts.pictures;
  }

  get printer(): PagePrinter {
    return this.parts.printer;
  }

  async createTray(options: TrayOptions): Promise<Tray> {
    this.tray = await DesktopTray.create(this.parts.thread, options);
    return this.tray;
  }

  setApplicationMenu(_items: readonly MenuItem[]): void {
    // Only macOS has such a menu, and there it belongs to the browser that shows the windows.
  }

  /** The desktop stands: windows that were wished meanwhile open now. */
  started(answer: StartAnswer): void {
    this.screen.displaysChanged(answer.displays);
    this.knowAbilities(answer.abilities);
  }

  hear<Name extends keyof DesktopEvents>(event: Name, payload: DesktopEvents[Name]): void {
    const news: Partial<DesktopEvents> = { [event]: payload };
    if (news.displaysChanged) this.displaysChanged(news.displaysChanged.displays);
    else if (news.shortcutPressed) this.shortcuts.pressed(news.shortcutPressed.accelerator);
    else if (news.notificationClicked) this.notifications.clicked(news.notificationClicked.id);
    else if (news.trayClicked) this.tray?.clicked(news.trayClicked.isDouble);
    else if (news.menuItemClicked) this.tray?.menuItemClicked(news.menuItemClicked.id);
    else if (news.themeChanged) this.theme.changed(news.themeChanged.isDark);
    else this.windows.hear(event, payload);
  }

  private displaysChanged(displays: readonly Display[]): void {
    clearTimeout(this.losing);
    const before = this.screen.getDisplays();
    const areas = displays.map(({ bounds }) => bounds);
    if (before.every(({ bounds }) => isCovered(bounds, areas))) {
      this.screen.displaysChanged(displays);
      this.windows.displayReturns();
      return;
    }
    this.windows.displayLeaves(before);
    this.losing = setTimeout(() => {
      this.screen.displaysChanged(displays);
      this.windows.displayGone(before);
    }, DISPLAY_PATIENCE_MS).unref();
  }

  private openInBrowser(url: string): void {
    if (!/^https?:\/\//i.test(url) || isOwnAddress(url)) return;
    this.system.openExternal(url).catch((error) => console.warn('[Shell] 打开链接失败:', error));
  }
}
