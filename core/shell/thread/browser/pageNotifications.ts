/*
 * Shows notifications through the `Notification` class of a browser page and brings clicks on them
 * back to the core. A click calls a binding in the page with the notification's id as text, which
 * arrives here as a protocol event and is emitted as a number.
 */
import { readFile } from 'node:fs/promises';
import type { Emit, NotificationCommands, NotificationSpec } from '../protocol';
import type { Served } from '../rpc';
import type { ProtocolSession } from './ProtocolSession';
import type { UtilityPage } from './UtilityPage';

const BINDING = 'zezarNotificationClicked';

/** For systems whose notifications cannot be reached otherwise. */
export function createPageNotifications(getPage: () => UtilityPage): Served<NotificationCommands> {
  return {
    async showNotification({ icon, ...notification }: NotificationSpec) {
      // An icon that cannot be read is dropped, and the notification appears without it.
      const picture = icon && (await readFile(icon).catch(() => undefined));
      const pictureAddress = picture && `data:image/png;base64,${picture.toString('base64')}`;
      return getPage().call<boolean>(show, { ...notification, icon: pictureAddress });
    },
  };
}

/** To be called for the page that shows them, before anything else. */
export async function hearNotificationClicks(session: ProtocolSession, emit: Emit): Promise<void> {
  session.on<{ name: string; payload: string }>('Runtime.bindingCalled', ({ name, payload }) => {
    if (name === BINDING) emit('notificationClicked', { id: Number(payload) });
  });
  await session.send('Runtime.enable');
  await session.send('Runtime.addBinding', { name: BINDING });
}

/**
 * This text runs in the page, so it can use only its argument and what is written into it, like
 * the binding's name. The answer is false if the page reports an error.
 */
const show = `({ id, title, body, icon, isSilent }) => new Promise((resolve) => {
  const notification = new Notification(title, { body, icon, silent: isSilent });
  notification.onshow = () => resolve(true);
  notification.onerror = () => resolve(false);
  notification.onclick = () => ${BINDING}(String(id));
})`;
