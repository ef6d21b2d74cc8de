import { existsSync } from 'node:fs';

/** Wine comes from the packages of Debian and Ubuntu, and runs programs for the processor that is there. */
export const canRunWindowsBuilds =
  process.platform === 'linux' && process.arch === 'x64' && existsSync('/etc/debian_version');
