import { access } from 'node:fs/promises';
import path from 'node:path';
import { pathToFileURL } from 'node:url';
import { isOwnAddress } from '../../../common/addresses';
import { errorMessage } from '../../../common/errorMessage';
import type { Support } from '../types/events';
import type { SystemHandover as Handover, SystemSettingsPage } from '../types/system';
import { type LaunchOptions, launch } from './program/launch';
import { runCommand } from './program/runCommand';

const WEB_PROTOCOLS = ['http:', 'https:', 'mailto:'];

const WINDOWS_SETTINGS: Record<SystemSettingsPage, string> = {
  'startup-apps': 'ms-settings:startupapps',
  'store-updates': 'ms-windows-store://downloadsandupdates',
};

interface SystemHandoverOptions {
  readonly platform?: NodeJS.Platform;
  readonly env?: NodeJS.ProcessEnv;
}

/** Hands addresses and files to the programs that the user has chosen for them. */
export class SystemHandover implements Handover {
  private readonly platform: NodeJS.Platform;
  private readonly env: NodeJS.ProcessEnv;

  constructor(options: SystemHandoverOptions = {}) {
    this.platform = options.platform ?? process.platform;
    this.env = options.env ?? process.env;
  }

  async openExternal(url: string): Promise<void> {
    const { protocol, href } = new URL(url);
    if (!WEB_PROTOCOLS.includes(protocol)) throw new Error(`不支持打开这种地址：${protocol}`);
    if (isOwnAddress(href)) throw new Error('不支持在浏览器中打开应用自己的地址');
    // Mail addresses may still hold what ends an argument on Windows.
    await this.openAddress(href.replace(/["\s]/g, encodeURIComponent));
  }

  async openPath(target: string): Promise<string> {
    try {
      await this.openFile(target);
      return '';
    } catch (error) {
      return errorMessage(error);
    }
  }

  async showItemInFolder(item: string): Promise<void> {
    const file = path.resolve(item);
    await access(file);
    if (this.platform === 'darwin') {
      await this.start('open', ['-R', file]);
    } else if (this.platform === 'win32') {
      await this.launch('explorer.exe', [`/select,"${file}"`], { isQuoted: true });
    } else {
      const isShown = await this.askFileManager(file);
      if (!isShown) await this.openFile(path.dirname(file));
    }
  }

  async openSettingsPage(page: SystemSettingsPage): Promise<Support> {
    if (this.platform !== 'win32') return 'unsupported';
    await this.openAddress(WINDOWS_SETTINGS[page]);
    return 'done';
  }

  private async openAddress(address: string): Promise<void> {
    if (this.platform === 'win32') await this.start('rundll32.exe', ['url.dll,FileProtocolHandler', address]);
    else await this.start(this.opener, [address]);
  }

  private async openFile(target: string): Promise<void> {
    const file = path.resolve(target); // a name that begins with a dash would be taken for an option
    await access(file);
    // The exit code of this one is 1 also when all went well.
    if (this.platform === 'win32') await this.launch('explorer.exe', [`"${file}"`], { isQuoted: true });
    else await this.start(this.opener, [file]);
  }

  private get opener(): string {
    return this.platform === 'darwin' ? 'open' : 'xdg-open';
  }

  private async start(command: string, args: readonly string[]): Promise<void> {
    const exitCode = await this.launch(command, args);
    if (exitCode) throw new Error(`系统无法打开：${args.at(-1)}`);
  }

  private launch(
    command: string,
    args: readonly string[],
    options?: LaunchOptions,
  ): Promise<number | undefined> {
    return launch(command, args, { env: this.env, ...options });
  }

  /** Linux: file managers show an item selected when they are asked over the message bus. */
  private async askFileManager(file: string): Promise<boolean> {
    const name = 'org.freedesktop.FileManager1';
    const address = pathToFileURL(file).href.replaceAll(',', '%2C'); // a comma stands between two addresses
    const args = [
      ...['--session', '--print-reply', '--reply-timeout=5000', `--dest=${name}`],
      ...['/org/freedesktop/FileManager1', `${name}.ShowItems`, `array:string:${address}`, 'string:'],
    ];
    return runCommand('dbus-send', args, { env: this.env }).then(
      ({ exitCode }) => exitCode === 0,
      () => false, // not installed
    );
  }
}
