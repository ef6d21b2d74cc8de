import { explainFailure } from '../services/externalFiles/explainFailure';
import { getShell } from '../shell';
import { isProgram } from '../utils/files/isProgram';

/**
 * Opens a file or folder with its program. Fails with the reason when it can't. The path can come from a text, and
 * that from anybody, so a program is shown in its folder and not started, and the user hears why.
 */
export async function openPath(target: string): Promise<undefined> {
  const { system } = getShell();
  if (await isProgram(target)) {
    await system.showItemInFolder(target);
    throw new Error('这是一个程序，没有直接运行，已在文件夹中显示');
  }
  const error = await system.openPath(target);
  // The reasons of the file system begin with their code.
  const [code] = error.split(':', 1);
  if (error) throw new Error(explainFailure(Object.assign(new Error(error), { code })));
}
