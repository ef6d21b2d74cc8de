/*
 * Bundles notifications, tray, keyring and theme into one set of commands. Notifications, keyring
 * and theme share one bus connection, opened by whichever needs it first; the tray is not handed
 * it and is kept here as the single current icon.
 */
import type { Emit, KeyringCommands, NotificationCommands, ThemeCommands, TrayCommands } from '../protocol';
import type { Served } from '../rpc';
import { BusNotifications } from './BusNotifications';
import { getKeyringKey } from './keyring';
import { type Connect, SessionBus } from './SessionBus';
import { watchTheme } from './theme';
import { TrayIcon } from './tray/TrayIcon';

type ServiceCommands = NotificationCommands & TrayCommands & KeyringCommands & ThemeCommands;

/** What the desktop does for the program besides its windows. Nothing is connected before it is needed. */
export function createDesktopServices(emit: Emit): Served<ServiceCommands> & { close(): Promise<void> } {
  let connection: ReturnType<Connect> | undefined;
  const connect: Connect = () => {
    // Keeping the promise lets simultaneous callers share one attempt. A result of `undefined` is
    // kept too, so there is no second try.
    connection ??= SessionBus.connect();
    return connection;
  };
  const notifications = new BusNotifications(connect, emit);
  let tray: TrayIcon | undefined;

  return {
    showNotification: (notification) => notifications.show(notification),
    async showTray(spec) {
      // The old icon goes first, so two never stand side by side.
      tray?.remove();
      tray = await TrayIcon.show(spec, emit);
      return tray !== undefined;
    },
    isTrayShown: async () => (await tray?.isShown()) ?? false,
    changeTray: (change) => tray?.change(change),
    removeTray() {
      tray?.remove();
      tray = undefined;
    },
    getKeyringKey: () => getKeyringKey(connect),
    watchTheme: () => watchTheme(connect, emit),
    async close() {
      tray?.remove();
      // Waits for an attempt still under way, but opens no connection just to close it.
      (await connection)?.close();
    },
  };
}
