import { rmSync } from 'node:fs';
import path from 'node:path';

/** What this device remembers of one remote folder, by the names of the files in the user-data folder. */
export const STATE_FILES = {
  manifestCache: 'sync-manifest.json',
  widgetCache: 'sync-widgets-v2-manifest.json',
  sent: 'sync-sent.jsonl',
  alikeTodos: 'sync-todos-alike.json',
  agreedSettings: 'sync-settings-agreed.json',
  agreedWidgets: 'sync-widgets-agreed.json',
  strays: 'sync-strays.json',
  switchedOn: 'sync-switched-on.json',
} as const;

/** For a change of account or a restored backup: compared with other data, it would lead to mass overwrites. */
export function forgetSyncState(userDataPath: string): void {
  for (const name of Object.values(STATE_FILES)) rmSync(path.join(userDataPath, name), { force: true });
}
