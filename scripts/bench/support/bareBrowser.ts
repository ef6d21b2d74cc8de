import { spawn } from 'node:child_process';
import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { windowBrowserFlags } from '../../../core/shell/thread/browser/browserFlags';
import { findBrowser } from '../../../core/shell/thread/browser/findBrowser.mjs';
import { endProcess } from '../../../tests/support/childProcess';
import { cleanUpOnce, removeFolder } from '../../../tests/support/cleanUp';

/** Opens an address in the browser that the program uses, with the same flags and a fresh profile. Answers its end. */
export function openBareBrowser(address: string, debuggingPort: number): () => Promise<void> {
  const profileFolder = mkdtempSync(path.join(tmpdir(), 'zezar-bare-'));
  const flags = windowBrowserFlags({ profileFolder, port: 9, isHeadless: false, debuggingPort });
  const browser = spawn(findBrowser() ?? '', [...flags, `--app=${address}`], { stdio: 'ignore' });
  return cleanUpOnce(async () => {
    await endProcess(browser);
    await removeFolder(profileFolder);
  });
}
