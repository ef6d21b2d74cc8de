import type { DatabaseManager } from '../../dao/DatabaseManager';
import type { DesktopWindow, Shell } from '../../shell';
import { createBroadcast } from '../../utils/windows/broadcast';
import { setupContentSecurityPolicy } from './contentSecurityPolicy';

const SIZE = { width: 420, height: 150 };

/**
 * Says what the user waits for while another process has the database, or the former edition's files are being copied: in every
 * window, or in one for that at a start.
 */
export function tellOfDatabaseWait(manager: DatabaseManager, shell: Shell, isDev: boolean): void {
  const { program, windows } = shell;
  const broadcast = createBroadcast(shell);
  let isStillWaiting = false;
  manager.followLongWaits(async (isWaiting, isTakeover = false) => {
    isStillWaiting = isWaiting;
    broadcast('db:waiting', isWaiting);
    await program.whenReady();
    if (!isStillWaiting || program.isQuiting || windows.getAll().length > 0) return;
    setupContentSecurityPolicy(shell, isDev);
    const notice = windows.create({
      ...SIZE,
      page: 'standalone',
      query: { type: isTakeover ? 'takeover-wait' : 'database-wait' },
      title: 'Zezar',
      frame: false,
      resizable: false,
    });
    closeBehindNext(notice, shell);
  });
}

/** Only then: with the last window the program would end. */
function closeBehindNext(notice: DesktopWindow, { windows }: Shell): void {
  windows.once('created', (window) => window.once('show', () => notice.destroy()));
}
