import path from 'node:path';
import { getShell } from '../../shell';

/** The folder with all the user's data. Asked anew at each call: a launch argument can move it. */
export function getUserDataPath(env = process.env, platform = process.platform): string {
  const { isPresent, program } = getShell();
  if (isPresent) return program.getPath('userData');
  // The stand-alone MCP server names the folder that it was installed in.
  return env.ZEZAR_USER_DATA || path.join(findAppData(env, platform), 'Zezar');
}

function findAppData(env: NodeJS.ProcessEnv, platform: NodeJS.Platform): string {
  if (platform === 'win32' && env.APPDATA) return env.APPDATA;
  const home = env.HOME || env.USERPROFILE;
  if (!home) throw new Error('No home folder is known: neither HOME nor USERPROFILE is set');
  if (platform === 'win32') return home;
  return platform === 'darwin'
    ? path.join(home, 'Library', 'Application Support')
    : path.join(home, '.config');
}
