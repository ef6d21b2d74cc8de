/*
 * Wraps the browser that it finds in a shell script that adds a switch for fake capture devices,
 * and answers variables that name the script as the browser.
 */
import { mkdtempSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { findBrowser } from '../../core/shell/thread/browser/findBrowser.mjs';
import { cleanUpOnce, removeFolder } from './cleanUp';

/** The environment in which the program's browser has a made-up microphone. It beeps. */
export function withMicrophone(): Record<string, string> {
  const folder = mkdtempSync(path.join(tmpdir(), 'zezar-microphone-'));
  cleanUpOnce(() => removeFolder(folder));
  const script = path.join(folder, 'browser');
  // `exec` keeps the process id, so a signal to the script reaches the browser.
  writeFileSync(script, '#!/bin/sh\nexec "$REAL_BROWSER" --use-fake-device-for-media-stream "$@"\n', {
    mode: 0o755,
  });
  return { ZEZAR_BROWSER: script, REAL_BROWSER: findBrowser() ?? '' };
}
