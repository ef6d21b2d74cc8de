import { realpath } from 'node:fs/promises';
import path from 'node:path';
import { isInside } from '../../../utils/files/isInside';

/** What a plugin may read: its own folder, and the files and folders that the user has picked for it. */
export class ReadablePaths {
  private readonly picked = new Set<string>();

  async allow(fileOrFolder: string): Promise<void> {
    this.picked.add(await realpath(fileOrFolder));
  }

  /** Where the file really lies, as a link can lead anywhere. The refusal doesn't tell whether it exists. */
  async resolve(pluginFolder: string, file: string): Promise<string> {
    const real = await realpath(path.resolve(pluginFolder, file)).catch(() => undefined);
    const places = [await realpath(pluginFolder), ...this.picked];
    if (real && places.some((place) => isInside(place, real))) return real;
    throw new Error(`文件不存在，或插件无权读取: ${file}`);
  }
}
