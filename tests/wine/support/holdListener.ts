/*
 * Starts a listener, passes its events to the parent process and carries out the parent's tray and
 * shortcut commands. The commands are served before started is told, so the parent can send them
 * as soon as it hears that.
 */
import type { ShortcutCommands, TrayCommands } from '../../../core/shell/thread/protocol';
import { serveCommands } from '../../../core/shell/thread/rpc';
import { SystemListener } from '../../../core/shell/thread/win32/SystemListener';

export type HolderCommands = TrayCommands & ShortcutCommands;

/** Takes the place of the desktop thread, in a process that another one directs. */
export async function holdListener(): Promise<void> {
  const tell = (message: unknown) => process.send?.(message);
  const listener = await SystemListener.start((event, payload) => tell({ event, payload }));
  if (!listener) process.exit(1);
  serveCommands<HolderCommands>(
    { postMessage: tell, on: (event, heard) => process.on(event, heard) },
    { ...listener.tray, ...listener.shortcuts },
  );
  // Ends the process with code 0 when the parent closes the channel or is gone.
  process.once('disconnect', () => process.exit());
  tell({ event: 'started', payload: {} });
}
