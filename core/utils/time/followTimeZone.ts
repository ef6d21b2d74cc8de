import { watch, watchFile } from 'node:fs';

/**
 * Node.js stays in the time zone of its start, while SQLite and the pages follow the computer, as after a flight. Each
 * thread that reads the clock calls this for itself. Under Windows Node.js cannot ask again, and stays.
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

function currentZone(): string {
  return new Intl.DateTimeFormat().resolvedOptions().timeZone;
}
