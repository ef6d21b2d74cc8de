import { cpSync, mkdtempSync, renameSync, symlinkSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { cleanUpOnce, removeFolder } from './cleanUp';

/** Processes for which the computer stands in a time zone of their own. Needs `canConfine`. */
export class OwnTimeZone {
  /** Takes the place of Node.js. */
  readonly node: string;
  private readonly settings: string;

  constructor(zone: string) {
    const folder = mkdtempSync(path.join(tmpdir(), 'zezar-zone-'));
    cleanUpOnce(() => removeFolder(folder));
    this.settings = path.join(folder, 'etc');
    cpSync('/etc', this.settings, { recursive: true, verbatimSymlinks: true });
    this.enter(zone);
    this.node = path.join(folder, 'node');
    const script = `#!/bin/bash
if [ -z "$OWN_ZONE" ]; then OWN_ZONE=yes exec unshare --mount "$0" "$@"; fi
mount --bind '${this.settings}' /etc
unset TZ
exec '${process.execPath}' "$@"
`;
    writeFileSync(this.node, script, { mode: 0o755 });
  }

  /** As the system does it. */
  enter(zone: string): void {
    const link = path.join(this.settings, 'localtime');
    symlinkSync(`/usr/share/zoneinfo/${zone}`, `${link}.new`);
    renameSync(`${link}.new`, link);
  }
}
