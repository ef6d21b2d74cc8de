import { execFile } from 'node:child_process';
import { mkdir, readFile, readlink, rename, rm, writeFile } from 'node:fs/promises';
import { hostname } from 'node:os';
import path from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import { promisify } from 'node:util';
import { isRecord } from '../../../../common/isRecord';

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

/** Otherwise the browser connects ahead to addresses that a widget only names, past the widget's policy. */
const NEVER_PREDICT = 2;

const LOCK = 'SingletonLock';
const LOCK_FILES = [LOCK, 'SingletonSocket', 'SingletonCookie'];
const PATIENCE_MS = 3000;

/** Makes the profile ready for a start. To be called only when nobody else can use it. */
export async function prepareProfile(folder: string): Promise<void> {
  // The browser of a run that has just ended would remove the new one's lock while it ends.
  const holder = await waitForHolder(folder);
  // Beside one that still runs, a second browser would take the storage of the pages for damaged, and delete it.
  if (holder !== undefined && (await isBrowserOf(folder, holder))) {
    process.kill(holder, 'SIGKILL');
    await waitForHolder(folder);
  }
  // A lock with another host name (a renamed computer, a container) stops the start with a question box.
  await Promise.all(LOCK_FILES.map((name) => rm(path.join(folder, name), { force: true })));
  // Only now: a browser writes them when it ends.
  await writePreferences(path.join(folder, 'Default', 'Preferences'));
}

/** Each process that hands a window over leaves 4 MB of them, which the browser itself would remove at its next start. */
export async function removeStatistics(folder: string): Promise<void> {
  const statistics = path.join(folder, 'DeferredBrowserMetrics');
  // Another one may be leaving its own there at this moment. They go with the next window.
  await rm(statistics, { recursive: true, force: true }).catch(() => {});
}

/** Keeps what the browser has written there. */
async function writePreferences(file: string): Promise<void> {
  const stored = await readPreferences(file);
  const net = isRecord(stored.net) ? stored.net : {};
  if (net.network_prediction_options === NEVER_PREDICT) return;
  await mkdir(path.dirname(file), { recursive: true, mode: 0o700 });
  const changed = { ...stored, net: { ...net, network_prediction_options: NEVER_PREDICT } };
  await writeFile(`${file}.new`, JSON.stringify(changed));
  await rename(`${file}.new`, file);
}

async function readPreferences(file: string): Promise<Readonly<Record<string, unknown>>> {
  try {
    const stored: unknown = JSON.parse(await readFile(file, 'utf8'));
    return isRecord(stored) ? stored : preferences;
  } catch {
    return preferences; // a new profile, or a file that the browser would give up too
  }
}

/** Who still holds the profile when patience is over. */
async function waitForHolder(folder: string): Promise<number | undefined> {
  const deadline = Date.now() + PATIENCE_MS;
  for (;;) {
    const holder = await findHolder(folder);
    if (holder === undefined || Date.now() >= deadline) return holder;
    await sleep(20);
  }
}

/** After a power cut, the number in the lock can be that of any other program. */
async function isBrowserOf(folder: string, processId: number): Promise<boolean> {
  try {
    const command =
      process.platform === 'linux'
        ? await readFile(`/proc/${processId}/cmdline`, 'utf8')
        : (await promisify(execFile)('/bin/ps', ['-o', 'command=', '-p', `${processId}`])).stdout;
    return command.includes(`--user-data-dir=${folder}`);
  } catch {
    return false;
  }
}

/** The lock is a link that leads nowhere: `<host name>-<process id>`. */
async function findHolder(folder: string): Promise<number | undefined> {
  const owner = await readlink(path.join(folder, LOCK)).catch(() => '');
  const [, host, processId] = /^(.*)-(\d+)$/.exec(owner) ?? [];
  if (host !== hostname()) return undefined;
  try {
    process.kill(Number(processId), 0); // sends nothing, but fails when there is no such process
    return Number(processId);
  } catch {
    return undefined;
  }
}
