import { type RunCommand, runCommand } from '../runCommand';

const NAME = 'Zezar';
const EXPLORER = 'HKCU\\Software\\Microsoft\\Windows\\CurrentVersion';
const RUN = `${EXPLORER}\\Run`;
/** Where the Task Manager notes which entries the user has switched off. */
const APPROVED = `${EXPLORER}\\Explorer\\StartupApproved\\Run`;

/** A value in the user's part of the registry. */
export class WindowsLoginItem {
  constructor(private readonly run: RunCommand = runCommand) {}

  async isEnabled(): Promise<boolean> {
    if ((await this.query(RUN)) === undefined) return false;
    const approval = await this.query(APPROVED);
    const isSwitchedOff = /REG_BINARY\s+[0-9A-F][13579BDF]/i.test(approval ?? '');
    return !isSwitchedOff;
  }

  async enable(command: readonly string[]): Promise<void> {
    // A backslash before the closing quote would make it part of the text.
    const line = command.map((part) => `"${part.replace(/\\$/, '\\\\')}"`).join(' ');
    const { exitCode, errors } = await this.run('reg.exe', [
      'add',
      RUN,
      '/v',
      NAME,
      '/t',
      'REG_SZ',
      '/d',
      line,
      '/f',
    ]);
    if (exitCode !== 0) throw new Error(errors.trim());
    await this.remove(APPROVED);
  }

  async disable(): Promise<void> {
    await this.remove(RUN);
  }

  private async query(key: string): Promise<string | undefined> {
    const { exitCode, output } = await this.run('reg.exe', ['query', key, '/v', NAME]);
    return exitCode === 0 ? output : undefined;
  }

  private async remove(key: string): Promise<void> {
    if ((await this.query(key)) === undefined) return;
    const { exitCode, errors } = await this.run('reg.exe', ['delete', key, '/v', NAME, '/f']);
    if (exitCode !== 0) throw new Error(errors.trim());
  }
}
