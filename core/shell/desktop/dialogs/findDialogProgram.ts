import { accessSync, constants } from 'node:fs';
import path from 'node:path';
import { makeUtf8Environment } from '../program/utf8Environment';
import type { DialogProgram } from './DialogProgram';
import { Kdialog } from './Kdialog';
import { MacDialogs } from './MacDialogs';
import { WindowsDialogs } from './WindowsDialogs';
import { Zenity } from './Zenity';

/** Looks anew at each call: the user may have followed the advice. */
export async function findDialogProgram(
  platform: NodeJS.Platform,
  env: NodeJS.ProcessEnv,
): Promise<DialogProgram> {
  if (platform === 'darwin') return new MacDialogs(env);
  if (platform === 'win32') return new WindowsDialogs(env);
  const Found = isInstalled('zenity', env) ? Zenity : isInstalled('kdialog', env) ? Kdialog : undefined;
  if (!Found) throw new Error('无法显示系统对话框，请先安装 zenity');
  return new Found(withParents(await makeUtf8Environment(env)));
}

/** Under Wayland dialogs would choose that, and there they cannot belong to a window of the X server. */
function withParents(env: NodeJS.ProcessEnv): NodeJS.ProcessEnv {
  return env.DISPLAY ? { ...env, GDK_BACKEND: 'x11', QT_QPA_PLATFORM: 'xcb' } : env;
}

function isInstalled(program: string, env: NodeJS.ProcessEnv): boolean {
  const folders = (env.PATH ?? '').split(path.delimiter);
  return folders.some((folder) => {
    try {
      accessSync(path.join(folder, program), constants.X_OK);
      return true;
    } catch {
      return false;
    }
  });
}
