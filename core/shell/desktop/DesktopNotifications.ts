import { cutText, inOneLine } from '../../../common/cutText';
import type { DesktopCommands } from '../thread/protocol';
import type { Remote } from '../thread/rpc';
import type { NotificationOptions, Notifications, Support } from '../types';

/** Clicks count for the latest notifications; older ones have long left the screen. */
const REMEMBERED = 100;

export class DesktopNotifications implements Notifications {
  private readonly clicks = new Map<number, () => void>();
  private lastId = 0;

  constructor(private readonly thread: Remote<DesktopCommands>) {}

  async show({ title, body, icon, silent = false, onClick }: NotificationOptions): Promise<Support> {
    const id = ++this.lastId;
    if (onClick) this.clicks.set(id, onClick);
    this.clicks.delete(id - REMEMBERED);
    const isShown = await this.thread.showNotification({
      id,
      title: inOneLine(title),
      body: body && cutText(body, 1000),
      icon,
      isSilent: silent,
    });
    return isShown ? 'done' : 'unsupported';
  }

  clicked(id: number): void {
    this.clicks.get(id)?.();
  }
}
