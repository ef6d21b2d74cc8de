import { existsSync } from 'node:fs';
import { mkdir, readlink, rm, writeFile } from 'node:fs/promises';
import { hostname } from 'node:os';
import path from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';

/** Bars, bubbles and questions that belong to a browser and not to a program. */
const preferences = {
  browser: { custom_chrome_frame: false, check_default_browser: false },
  translate: { enabled: false },
  credentials_enable_service: false,
  profile: { password_manager_enabled: false },
  autofill: { profile_enabled: false, credit_card_enabled: false },
  signin: { allowed: false },
  download_bubble: { partial_view_enabled: false },
};

const LOCK = 'SingletonLock';
const LOCK_FILES = [LOCK, 'SingletonSocket', 'SingletonCookie'];
const PATIENCE_MS = 3000;

/** Makes the profile ready for a start. To be called only when nobody else can use it. */
export async function prepareProfile(folder: string): Promise<void> {
  const preferencesFile = path.join(folder, 'Default', 'Preferences');
  if (!existsSync(preferencesFile)) {
    await mkdir(path.dirname(preferencesFile), { recursive: true, mode: 0o700 });
    await writeFile(preferencesFile, JSON.stringify(preferences));
  }

  // The browser of a run that has just ended would remove the new one's lock while it ends.
  const deadline = Date.now() + PATIENCE_MS;
  while ((await isHeld(folder)) && Date.now() < deadline) await sleep(20);
  // A lock with another host name (a renamed computer, a container) stops the start with a question box.
  await Promise.all(LOCK_FILES.map((name) => rm(path.join(folder, name), { force: true })));
}

/** The lock is a link that leads nowhere: `<host name>-<process id>`. */
async function isHeld(folder: string): Promise<boolean> {
  const owner = await readlink(path.join(folder, LOCK)).catch(() => '');
  const [, host, processId] = /^(.*)-(\d+)$/.exec(owner) ?? [];
  if (host !== hostname()) return false;
  try {
    process.kill(Number(processId), 0); // sends nothing, but fails when there is no such process
    return true;
  } catch {
    return false;
  }
}
