import path from 'node:path';
import { type AnswerInTurn, BridgeChannels } from '../server/bridge/BridgeChannels';
import { LoopbackPageServer } from '../server/LoopbackPageServer';
import { removeAbandonedFolders } from '../temporaryFolders';
import { ExportBrowser } from '../thread/browser/exportBrowser';
import { confinedPlace } from '../thread/browser/writableFolders';
import type { DesktopCommands, DesktopEvents, StartAnswer, StartOptions } from '../thread/protocol';
import { callCommands } from '../thread/rpc';
import { BrowserAtExit } from './BrowserAtExit';
import { DesktopPort } from './DesktopPort';
import { DesktopShell } from './DesktopShell';
import { SystemDialogs } from './dialogs/SystemDialogs';
import { SystemNetwork } from './Network';
import { SystemPictures } from './pictures/Pictures';
import { readSwitch } from './program/commandLine';
import { DesktopProgram } from './program/DesktopProgram';
import { RestartLimit } from './RestartLimit';
import { SystemHandover } from './SystemHandover';

interface DesktopOptions {
  /** The repository: resources, the built pages in `dist`, the built core in `dist-core`. */
  readonly root: string;
  readonly isPackaged: boolean;
  /** Serves the pages in development. */
  readonly devServer?: string;
  readonly answerInTurn?: AnswerInTurn;
}

interface Desktop {
  readonly shell: DesktopShell;
  /** Opens the desktop. Only the instance that holds the lock may call it. */
  start(): Promise<void>;
  /** Ends a start that cannot go on: the sentence goes to the terminal and, where there is a display, into a box. */
  giveUp(describe: (userDataFolder: string) => string): Promise<void>;
}

/** The real desktop: the browser's windows, the system's dialogs, this computer's folders. */
export function createDesktop({ root, isPackaged, devServer, answerInTurn }: DesktopOptions): Desktop {
  const program = new DesktopProgram({ root, isPackaged });
  const channels = new BridgeChannels((id) => shell.windows.getById(id), answerInTurn);
  const server = new LoopbackPageServer({
    pagesFolder: path.join(root, 'dist'),
    bridgeScript: path.join(program.programFolder, 'bridge.js'),
    requests: channels,
    getThemeSource: () => shell.theme.themeSource,
    devServer,
  });
  const port = new DesktopPort(new URL('./desktop-thread.js', import.meta.url));
  const thread = callCommands<DesktopCommands, DesktopEvents>(port, (event, payload) => {
    if (event === 'browserExited') {
      browserAtExit.processId = undefined;
      void recover();
    } else if (event === 'sessionEnds') program.quitSoon();
    else if (event === 'clockChanged') program.emit('clock-changed');
    else shell.hear(event, payload);
  });
  const printer = new ExportBrowser();
  const shell = new DesktopShell({
    program,
    thread,
    server,
    channels,
    dialogs: new SystemDialogs({
      getFocused: () => shell.windows.getFocused(),
      getNativeHandle: (window) => thread.getNativeHandle(window.id),
      keepDialog: (window, processId) => void thread.keepDialog(window.id, processId),
    }),
    system: new SystemHandover(),
    network: new SystemNetwork(),
    pictures: new SystemPictures(),
    printer,
    lastWindowClosed: () => program.emit('window-all-closed'),
  });

  const browserAtExit = new BrowserAtExit();
  const restarts = new RestartLimit(3, 60_000);
  let options: StartOptions | undefined;
  let starting: Promise<void> | undefined;
  let isEnding = false;

  const started = (answer: StartAnswer) => {
    browserAtExit.processId = answer.browserId;
    shell.started(answer);
  };
  const recover = async () => {
    if (!options || isEnding) return;
    console.error('[Shell] 显示窗口的浏览器意外退出，正在重新启动');
    if (!restarts.allows(Date.now())) {
      await shell.dialogs.showErrorBox('Zezar', '窗口无法显示：浏览器反复退出。');
      process.exit(1);
    }
    try {
      started(await thread.start(options));
      shell.windows.reopenAll();
    } catch (error) {
      // Mostly the display has gone, at the end of a session or with a compositor that crashed.
      console.error('[Shell] 窗口无法再显示，保存并退出:', error);
      program.quitSoon();
    }
  };
  port.on('died', recover);

  program.teardown = async () => {
    isEnding = true;
    // A browser that is still starting could not be stopped.
    await Promise.allSettled([starting]);
    await Promise.allSettled([thread.stop(), printer.close()]);
    await server.stop();
  };

  const start = async () => {
    for (const place of [program.getPath('temp'), confinedPlace()]) void removeAbandonedFolders(place);
    const debuggingPort = readSwitch(process.argv, 'remote-debugging-port');
    options = {
      userDataFolder: program.getPath('userData'),
      port: await server.start(),
      cookie: server.cookie,
      locale: program.getLocale() || undefined,
      frameScript: path.join(program.programFolder, 'frame-guard.js'),
      isHeadless: program.isHeadless,
      debuggingPort: debuggingPort ? Number(debuggingPort) : undefined,
    };
    // The theme's source can take seconds to wake up, and pages know their colours without it.
    void thread.watchTheme().then((isDark) => shell.theme.changed(isDark));
    const [answer, key] = await Promise.all([thread.start(options), thread.getKeyringKey()]);
    shell.secureStorage.unlock(key);
    started(answer);
    if (answer.mode === 'headless') {
      program.givesWay = () => !server.hasVisitors;
      if (!options.isHeadless) inviteVisitor(shell, server);
    }
    program.markReady();
  };

  const explain = async (message: string) => {
    process.stderr.write(`${message}\n`);
    if (program.isHeadless) return;
    // Where no box can be shown, the terminal has said it all.
    await Promise.allSettled([shell.dialogs.showMessageBox({ type: 'error', title: 'Zezar', message })]);
  };

  return {
    shell,
    start: () => {
      starting = start();
      return starting;
    },
    giveUp: (describe) => program.fail(() => explain(describe(program.userDataFolder))),
  };
}

/** Without a display the first window is shown by whatever browser the user opens on this computer. */
function inviteVisitor(shell: DesktopShell, server: LoopbackPageServer): void {
  shell.windows.once('created', async (window) => {
    const [{ status }] = await Promise.allSettled([window.loaded]);
    if (status === 'rejected') return; // closed by a quit, or 'load-failed' has told it
    const address = server.makeVisitorAddress(window.id);
    // Not the console: it is quiet while the program runs for users.
    process.stdout.write(
      `Zezar found no display. Open this address once, in a browser on this computer:\n${address}\n`,
    );
  });
}
