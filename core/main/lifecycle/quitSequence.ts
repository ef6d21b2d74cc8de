import { errorMessage } from '../../../common/errorMessage';
import { isGoingOnEditing } from '../../../common/goesOnEditing';
import type { LongWork } from '../../services/longWork/LongWork';
import type { Shell } from '../../shell';
import { saveAllWindows } from '../../utils/windows/saveWindows';

interface QuitSteps {
  /** Runs at each request to quit, before anything else. */
  markQuitting(): void;
  /** Takes the mark back: something could not be saved, and the program goes on. */
  cancelQuitting(): void;
  readonly longWork: Pick<LongWork, 'isRunning' | 'finish' | 'remind'>;
  /** Between the save and the end of the windows: what still talks to the user, to pages or to the outside. */
  readonly stopServices: readonly (() => void | Promise<void>)[];
  /** Once no window is left. It gives up as soon as somebody waits for the end of the program. */
  finishUnseen(awaited: AbortSignal): Promise<void>;
  closeDatabase(): void;
}

/**
 * Nothing typed in any window is lost: the program ends only after every page has confirmed its save. Otherwise it
 * says so, and everything stays as it was.
 */
export function installQuitSequence(shell: Shell, steps: QuitSteps): void {
  const { program } = shell;
  let isQuittingApp = false;
  let quitReady = false;
  let isWorkAwaited = false;
  const { longWork } = steps;
  let awaited = new AbortController();
  program.on('end-awaited', () => awaited.abort());

  /** That can take minutes, in which the program is there as always. */
  const finishWork = async () => {
    isWorkAwaited = true;
    program.isQuiting = false;
    steps.cancelQuitting();
    try {
      await longWork.finish(awaited.signal);
    } finally {
      isWorkAwaited = false;
      program.isQuiting = true;
      steps.markQuitting();
    }
  };

  program.on('before-quit', async (event) => {
    if (isWorkAwaited) {
      event.preventDefault();
      program.isQuiting = false; // Closing the main window has set it.
      longWork.remind();
      return;
    }
    program.isQuiting = true;
    steps.markQuitting();
    if (quitReady) return;
    event.preventDefault();
    if (isQuittingApp) return;
    isQuittingApp = true;
    console.log('[App] 开始应用退出流程...');
    try {
      await saveAllWindows(shell.windows.getAll());
      if (longWork.isRunning) {
        await finishWork();
        await saveAllWindows(shell.windows.getAll());
      }
    } catch (error) {
      console.error('[App] 应用退出清理失败:', error);
      isQuittingApp = false;
      program.isQuiting = false;
      awaited = new AbortController();
      steps.cancelQuitting();
      if (isGoingOnEditing(error)) return;
      await shell.dialogs.showErrorBox('尚未退出 Zezar', `保存没有完成，请重试。\n${errorMessage(error)}`);
      return;
    }
    await tearDown(shell, steps, awaited.signal);
    quitReady = true;
    program.quit();
  });
}

/** Everything is saved, so nothing may hold the program back now: half of it would keep the next start from running. */
async function tearDown(
  shell: Shell,
  { stopServices, finishUnseen, closeDatabase }: QuitSteps,
  awaited: AbortSignal,
): Promise<void> {
  const destroyWindows = () => {
    for (const window of shell.windows.getAll()) {
      console.log('[App] 强制销毁窗口');
      window.destroy();
    }
  };
  for (const step of [...stopServices, destroyWindows, () => finishUnseen(awaited), closeDatabase]) {
    try {
      await step();
    } catch (error) {
      console.error('[App] 应用退出清理失败:', error);
    }
  }
  console.log('[App] 应用资源清理完成');
}
