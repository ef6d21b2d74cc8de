import { execFile } from 'node:child_process';
import { watch, watchFile } from 'node:fs';
import { promisify } from 'node:util';

/**
 * Node.js stays in the time zone of its start, while SQLite and the pages follow the computer, as after a flight. Each
 * thread that reads the clock calls this for itself. Under Windows `askForTimeZone` does the same for the main thread.
 */
export function followTimeZone(onChange?: () => void): void {
  const { env, platform } = process;
  // Whoever has set it means this zone, wherever the computer is.
  if (env.TZ !== undefined || platform === 'win32') return;
  let last = currentZone();
  const look = () => {
    // At this Node.js asks the system again.
    delete env.TZ;
    const zone = currentZone();
    if (zone === last) return;
    last = zone;
    onChange?.();
  };
  try {
    // The folder, because the file is replaced.
    const settings = watch('/etc', { persistent: false }, (_, name) => name === 'localtime' && look());
    settings.on('error', console.warn);
  } catch {
    // The system watches only so many places at once.
    watchFile('/etc/localtime', { persistent: false }, look);
  }
}

/** The Windows build of Node.js asks the system at its start alone, so another one is started to ask. */
export async function askForTimeZone(onChange: () => void): Promise<void> {
  const { env, execPath } = process;
  if (env.TZ !== undefined) return;
  const question = 'Intl.DateTimeFormat().resolvedOptions().timeZone';
  const { stdout } = await promisify(execFile)(execPath, ['-p', question], { windowsHide: true });
  const zone = stdout.trim();
  if (zone === '' || zone === currentZone()) return;
  env.TZ = zone;
  delete env.TZ; // The zone stays, and no other process is bound to it.
  onChange();
}

function currentZone(): string {
  return new Intl.DateTimeFormat().resolvedOptions().timeZone;
}
