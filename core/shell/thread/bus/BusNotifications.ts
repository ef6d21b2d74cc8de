import { pathToFileURL } from 'node:url';
import { Variant } from '@jellybrick/dbus-next';
import { escapeTextBetweenTags } from '../../../../common/escapeTextBetweenTags';
import type { Emit, NotificationSpec } from '../protocol';
import type { BusObject, Connect, SessionBus } from './SessionBus';

const SERVICE: BusObject = {
  owner: 'org.freedesktop.Notifications',
  path: '/org/freedesktop/Notifications',
  interface: 'org.freedesktop.Notifications',
};
const PROGRAM = 'Zezar';
const REPLACED = 0;
const CLICK = 'default';
const USUAL_TIME = -1;
/** Some services don't report clicks on the message and show a button with this label instead. */
const CLICK_LABEL = PROGRAM;

/** Shows messages through the desktop's notification service and reports clicks on them. */
export class BusNotifications {
  private listening?: Promise<void>;
  /** The program's numbers by those of the service. */
  private readonly shown = new Map<unknown, number>();

  constructor(
    private readonly connect: Connect,
    private readonly emit: Emit,
  ) {}

  /** False when the desktop shows none. */
  async show(notification: NotificationSpec): Promise<boolean> {
    const bus = await this.connect();
    if (!bus) return false;
    try {
      this.listening ??= this.listen(bus);
      await this.listening;
      await this.send(bus, notification);
      return true;
    } catch {
      return false;
    }
  }

  private async listen(bus: SessionBus): Promise<void> {
    await bus.listen(SERVICE, 'ActionInvoked', ([number, action]) => {
      const id = this.shown.get(number);
      if (id !== undefined && action === CLICK) this.emit('notificationClicked', { id });
    });
    await bus.listen(SERVICE, 'NotificationClosed', ([number]) => this.shown.delete(number));
    // Another service begins to count anew.
    await bus.watchOwner(SERVICE.owner, () => this.shown.clear());
  }

  private async send(bus: SessionBus, { id, title, body, icon, isSilent }: NotificationSpec): Promise<void> {
    const [abilities] = await bus.call(SERVICE, 'GetCapabilities');
    const readsMarkup = Array.isArray(abilities) && abilities.includes('body-markup');
    const text = readsMarkup ? escapeTextBetweenTags(body) : body;
    // The service reads the file itself: sending pixels would keep this thread busy.
    const picture = icon ? pathToFileURL(icon).href : '';
    const hints = isSilent ? { 'suppress-sound': new Variant('b', true) } : {};

    const [number] = await bus.call(SERVICE, 'Notify', [
      'susssasa{sv}i',
      [PROGRAM, REPLACED, picture, title, text, [CLICK, CLICK_LABEL], hints, USUAL_TIME],
    ]);
    this.shown.set(number, id);
  }
}
