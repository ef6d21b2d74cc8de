import { Worker } from 'node:worker_threads';
import { errorMessage } from '../../../../common/errorMessage';
import { withTimeout } from '../../../../common/withTimeout';
import type { DesktopEvents, Emit, ShortcutCommands, TrayCommands } from '../protocol';
import { callCommands, type Remote, type Served } from '../rpc';
import { loadSystemLibraries } from './libraries';
import { COMMANDS_WAIT, type ListenerCommands, type Listening } from './listener/commands';

/** Whoever has closed a window, or quits, waits no longer. */
const PATIENCE_MS = 1000;

/** The tray icon and the system-wide keys of Windows. They live on a thread of their own, which waits in the system. */
export class SystemListener {
  readonly tray: Served<TrayCommands>;
  readonly shortcuts: Served<ShortcutCommands>;

  private constructor(
    private readonly thread: Remote<ListenerCommands>,
    private readonly ended: Promise<void>,
  ) {
    // Nobody may wait for a thread that has failed.
    const answerOf = <Answer>(answer: Promise<Answer>, otherwise: Answer) =>
      Promise.race([answer, ended.then(() => otherwise)]);
    this.tray = {
      showTray: (tray) => answerOf(thread.showTray(tray), false),
      isTrayShown: () => patiently(answerOf(thread.isTrayShown(), false)).catch(() => false),
      changeTray: (change) => answerOf(thread.changeTray(change), undefined),
      removeTray: () => answerOf(thread.removeTray(), undefined),
    };
    this.shortcuts = {
      registerShortcut: (accelerator) => answerOf(thread.registerShortcut(accelerator), undefined),
      unregisterShortcut: (accelerator) => answerOf(thread.unregisterShortcut(accelerator), undefined),
    };
  }

  /** Nothing where the libraries of Windows cannot be called, or refuse what it needs. */
  static async start(emit: Emit): Promise<SystemListener | undefined> {
    try {
      return await SystemListener.startThread(emit);
    } catch (error) {
      console.warn('[Windows] No tray icon and no system-wide keys:', errorMessage(error));
      return undefined;
    }
  }

  private static async startThread(emit: Emit): Promise<SystemListener> {
    const { user32 } = await loadSystemLibraries();
    const post = user32<(window: number, message: number, wParam: number, lParam: number) => number>(
      'int PostMessageW(uintptr, uint, uintptr, intptr)',
    );
    const worker = new Worker(new URL('./windows-listener.js', import.meta.url));
    const { window } = await new Promise<Listening>((resolve, reject) =>
      worker.once('message', resolve).once('error', reject),
    );
    worker.on('error', (error) => console.warn('[Windows] The tray icon and the keys have gone:', error));
    const ended = new Promise<void>((resolve) => worker.once('exit', () => resolve()));
    const port = {
      postMessage(message: unknown) {
        worker.postMessage(message);
        post(window, COMMANDS_WAIT, 0, 0);
      },
      on: (event: string, listener: (message: unknown) => void) => worker.on(event, listener),
    };
    return new SystemListener(callCommands<ListenerCommands, DesktopEvents>(port, emit), ended);
  }

  /** Tells whose windows may come to the front after a key or a click. */
  setBrowser(processId: number): void {
    void this.thread.setBrowser(processId);
  }

  /** Removes the icon. */
  async end(): Promise<void> {
    void this.thread.end();
    await patiently(this.ended).catch(() => {}); // the end of the process takes it along
  }
}

const patiently = <Answer>(answer: Promise<Answer>) =>
  withTimeout(answer, PATIENCE_MS, 'The listener does not answer');
