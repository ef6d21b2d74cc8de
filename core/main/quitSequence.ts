import type { Shell } from '../shell';
import { errorMessage } from '../utils/errorMessage';
import { saveAllWindows } from '../utils/saveWindows';

export interface QuitSteps {
  /** Runs at each request to quit, before anything else. */
  markQuitting(): void;
  /** Between the save and the end of the windows: what still talks to pages or to the outside. */
  stopServices(): Promise<void>;
  /** Last of all. */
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

  const tearDown = async () => {
    console.log('[App] 开始应用退出流程...');
    await saveAllWindows(shell.windows.getAll());
    await steps.stopServices();
    for (const window of shell.windows.getAll()) {
      console.log('[App] 强制销毁窗口');
      window.destroy();
    }
    steps.closeDatabase();
    console.log('[App] 应用资源清理完成');
  };

  program.on('before-quit', async (event) => {
    program.isQuiting = true;
    steps.markQuitting();
    if (quitReady) return;
    event.preventDefault();
    if (isQuittingApp) return;
    isQuittingApp = true;
    try {
      await tearDown();
      quitReady = true;
      program.quit();
    } catch (error) {
      console.error('[App] 应用退出清理失败:', error);
      isQuittingApp = false;
      program.isQuiting = false;
      await shell.dialogs.showErrorBox('尚未退出 Zezar', `保存没有完成，请重试。\n${errorMessage(error)}`);
    }
  });
}
