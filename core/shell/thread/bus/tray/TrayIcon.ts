import { Variant } from '@jellybrick/dbus-next';
import type { Emit, TraySpec } from '../../protocol';
import { type BusObject, PROPERTIES, type Reply, SessionBus } from '../SessionBus';
import { TrayItem } from './TrayItem';
import { TrayMenu } from './TrayMenu';

const PANEL: BusObject = {
  owner: 'org.kde.StatusNotifierWatcher',
  path: '/StatusNotifierWatcher',
  interface: 'org.kde.StatusNotifierWatcher',
};
/** Whoever has closed a window waits for the answer. */
const PATIENCE = 1000;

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

  /** Answers nothing where there is no bus, and so no panel that could ask for the icon. */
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

  /** Some desktops keep the list of icons although nothing draws them. */
  async isShown(): Promise<boolean> {
    try {
      const question: Reply = ['ss', [PANEL.interface, 'IsStatusNotifierHostRegistered']];
      const [answer] = await this.bus.call({ ...PANEL, interface: PROPERTIES }, 'Get', question, PATIENCE);
      return answer instanceof Variant && answer.value === true;
    } catch {
      return false;
    }
  }

  remove(): void {
    this.bus.close();
  }

  private async register(): Promise<void> {
    await this.bus.ownName(this.name);
    let isIntroduced = false;
    // Started together with the session, the program can be quicker than the panel. One that starts again has
    // forgotten the icon.
    await this.bus.watchOwner(PANEL.owner, () => {
      isIntroduced = true;
      void this.introduce();
    });
    if ((await this.bus.hasOwner(PANEL.owner)) && !isIntroduced) await this.introduce();
  }

  private async introduce(): Promise<void> {
    const introduction: Reply = ['s', [this.name]];
    // A panel that has gone meanwhile will come back once more.
    await this.bus.call(PANEL, 'RegisterStatusNotifierItem', introduction).catch(() => {});
  }
}
