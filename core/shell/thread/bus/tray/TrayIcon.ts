import { setTimeout as sleep } from 'node:timers/promises';
import type { Emit, TraySpec } from '../../protocol';
import { type BusObject, SessionBus } from '../SessionBus';
import { TrayItem } from './TrayItem';
import { TrayMenu } from './TrayMenu';

const PANEL: BusObject = {
  owner: 'org.kde.StatusNotifierWatcher',
  path: '/StatusNotifierWatcher',
  interface: 'org.kde.StatusNotifierWatcher',
};
/** Started together with the session, the program can be quicker than the panel. */
const PATIENCE = 3000;
const PAUSE = 100;

/** The program's icon in the panel. It has a connection of its own, and everything the panel knows of it goes with that. */
export class TrayIcon {
  private static lastNumber = 0;

  private readonly name = `org.kde.StatusNotifierItem-${process.pid}-${++TrayIcon.lastNumber}`;
  private readonly menu: TrayMenu;
  private readonly item: TrayItem;

  private constructor(
    private readonly bus: SessionBus,
    spec: TraySpec,
    emit: Emit,
  ) {
    this.menu = new TrayMenu((id) => emit('menuItemClicked', { id }));
    this.item = new TrayItem(this.menu.path, (isDouble) => emit('trayClicked', { isDouble }));
    this.change(spec);
    bus.offer(this.menu);
    bus.offer(this.item);
  }

  /** Answers nothing where the desktop has no tray. */
  static async show(spec: TraySpec, emit: Emit): Promise<TrayIcon | undefined> {
    const bus = await SessionBus.connect();
    if (!bus) return undefined;
    try {
      const icon = new TrayIcon(bus, spec, emit);
      await icon.register();
      return icon;
    } catch {
      bus.close();
      return undefined;
    }
  }

  change({ icon, toolTip, menu }: Partial<TraySpec>): void {
    if (icon) {
      this.item.setIcon(icon);
      this.bus.announce(this.item, 'NewIcon');
    }
    if (toolTip !== undefined) {
      this.item.toolTip = toolTip;
      this.bus.announce(this.item, 'NewToolTip');
    }
    if (menu) {
      this.menu.setEntries(menu);
      this.bus.announce(this.menu, 'LayoutUpdated', this.menu.layoutUpdate);
    }
  }

  remove(): void {
    this.bus.close();
  }

  private async register(): Promise<void> {
    await this.bus.ownName(this.name);
    const end = performance.now() + PATIENCE;
    while (!(await this.bus.hasOwner(PANEL.owner))) {
      if (performance.now() > end) throw new Error('No panel with a tray');
      await sleep(PAUSE);
    }
    await this.introduce();
    // A panel that starts again has forgotten the icon. One that is gone by then will come back once more.
    await this.bus.watchOwner(PANEL.owner, () => this.introduce().catch(() => {}));
  }

  private async introduce(): Promise<void> {
    await this.bus.call(PANEL, 'RegisterStatusNotifierItem', ['s', [this.name]]);
  }
}
