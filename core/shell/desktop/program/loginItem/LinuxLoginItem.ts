import { mkdir, readFile, rm, writeFile } from 'node:fs/promises';
import path from 'node:path';
import type { SystemFolders } from '../SystemFolders';

/** An entry in the folder that every desktop reads at login. */
export class LinuxLoginItem {
  constructor(private readonly folders: SystemFolders) {}

  async isEnabled(): Promise<boolean> {
    const entry = await readFile(this.file, 'utf8').catch(() => undefined);
    if (entry === undefined) return false;
    // Desktops leave the file and write into it when the user switches the entry off there.
    return (
      !/^Hidden\s*=\s*true\s*$/m.test(entry) && !/^X-GNOME-Autostart-enabled\s*=\s*false\s*$/m.test(entry)
    );
  }

  async enable(command: readonly string[]): Promise<void> {
    const entry = ['[Desktop Entry]', 'Type=Application', 'Name=Zezar', `Exec=${formatExec(command)}`, ''];
    await mkdir(path.dirname(this.file), { recursive: true });
    await writeFile(this.file, entry.join('\n'));
  }

  async disable(): Promise<void> {
    await rm(this.file, { force: true });
  }

  private get file(): string {
    return path.join(this.folders.getPath('appData'), 'autostart', 'zezar.desktop');
  }
}

/** Three layers of meaning lie over the value: quotes, placeholders such as %f, and the escapes of the file itself. */
function formatExec(command: readonly string[]): string {
  const quoted = command.map((part) => `"${part.replace(/["`$\\]/g, '\\$&')}"`);
  return quoted.join(' ').replaceAll('%', '%%').replaceAll('\\', '\\\\').replaceAll('\n', '\\n');
}
