import { type ChildProcess, spawn } from 'node:child_process';
import { fileURLToPath } from 'node:url';

/** Runs a built script as a process: unlike a thread, it can be ended at any moment, whatever SQLite does there. */
export function startScript(script: URL, args: readonly string[], env = process.env): ChildProcess {
  return spawn(process.execPath, [fileURLToPath(script), ...args], {
    env,
    stdio: ['ignore', 'ignore', 'inherit', 'ipc'],
    windowsHide: true,
  });
}
