import { getShell } from '../shell';
import { isProgram } from '../utils/files/isProgram';

/** Opens a file or folder with its program. Fails with what the system says when it can't. */
export async function openPath(target: string): Promise<void> {
  const error = await getShell().system.openPath(target);
  if (error) throw new Error(error);
}

/**
 * The same for what a text leads to. The text can come from anybody, so a program is shown in its folder and not started,
 * and the user hears why.
 */
export async function openLinkedPath(target: string): Promise<void> {
  if (!(await isProgram(target))) return openPath(target);
  await getShell().system.showItemInFolder(target);
  throw new Error('这是一个程序，没有直接运行，已在文件夹中显示');
}
