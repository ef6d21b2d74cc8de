import { getShell } from '../shell';

/** What a page asks about the program and the computer it runs on. */
export function registerSystemHandlers(): void {
  const { channels, program } = getShell();
  channels.handle('system:get-platform', () => program.platform);
  channels.handle('system:get-version', () => program.version);
}
