import { spawnSync } from 'node:child_process';
import { mkdtempSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { findBrowser } from '../../core/shell/thread/browser/findBrowser.mjs';
import { cleanUpOnce, removeFolder } from './cleanUp';

/** Only root may give a process folders of its own. */
export const canConfine = spawnSync('unshare', ['--mount', 'true']).status === 0;

/**
 * Plays the browser that Ubuntu installs, whose script it quotes. It has a folder for temporary files of its own, where
 * nothing of the real one shows but the place that belongs to this browser. The tests' data and home lie in the real
 * one. Answers the path of the program.
 */
export function writeConfinedBrowser(): string {
  const folder = mkdtempSync(path.join(tmpdir(), 'zezar-confined-'));
  cleanUpOnce(() => removeFolder(folder));
  const file = path.join(folder, 'chromium-browser');
  const script = `#!/bin/bash
# exec /snap/bin/chromium "$@"
if [ -z "$CONFINED" ]; then CONFINED=yes exec unshare --mount "$0" "$@"; fi
set -e
own="$HOME/snap/chromium/common"
if [[ "$*" != *"--user-data-dir=$own/"* ]]; then
  echo 'Failed to create a ProcessSingleton for your profile directory.' >&2
  exit 21
fi
screens=/tmp/.X11-unix
mkdir -p "$own" '${folder}/tmp'
exec 8<"$own" 9<"$screens"
mount --bind '${folder}/tmp' '${tmpdir()}'
mkdir -p "$own" "$screens"
mount --no-canonicalize --bind /proc/self/fd/8 "$own"
mount --no-canonicalize --bind /proc/self/fd/9 "$screens"
exec 8<&- 9<&-
exec '${findBrowser()}' "$@"
`;
  writeFileSync(file, script, { mode: 0o755 });
  return file;
}
