import { NoShell } from './none/NoShell';
import type { Shell } from './types';

const none: Shell = new NoShell();
let installed: Shell = none;

/** The desktop of this process. There is none until the program's start installs one. */
export function getShell(): Shell {
  return installed;
}

/** Without an argument the process is without a desktop again. */
export function installShell(shell: Shell = none): void {
  installed = shell;
}

export { explainCertificate } from './explainCertificate';
export { TooLargeError } from './TooLargeError';
export * from './types';
