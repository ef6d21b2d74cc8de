import type { Shell } from '../../shell';
import { logged } from '../attempt';
import type { SettingsService } from '../settings/SettingsService';
import { guardClose } from './closeGuard';
import { readMinibarMode } from './minibar';
import { type WindowRegistry, waitForPage } from './WindowRegistry';

const FULL_SIZE = { width: 800, height: 600 };

/** The todo list in windows of its own. */
export class TodoWindows {
  constructor(
    private readonly registry: WindowRegistry,
    private readonly shell: Shell,
    private readonly settings: Pick<SettingsService, 'getAllSettings'>,
  ) {}

  /** The page asks for the data when it starts. */
  async open(todoData: unknown): Promise<{ readonly windowId: string }> {
    return logged('创建Todo窗口', async () => {
      const { size, query } = await readMinibarMode(this.settings, FULL_SIZE);
      const windowId = this.registry.makeId('todo');
      const window = this.registry.add(
        windowId,
        { ...size, icon: this.registry.programIcon, query: { type: 'todo', windowId, ...query } },
        todoData,
      );
      this.registry.reloadAfterCrash(windowId, window);
      guardClose(window, (error) => console.error('保存失败，保留待办窗口:', error));

      // Reached from `ready-to-show` and from each failed load. The check makes later calls do
      // nothing, so the inspector isn't opened again either.
      const show = () => {
        if (window.isDestroyed() || window.isVisible()) return;
        window.show();
        if (!this.shell.program.isPackaged) window.openInspector();
      };
      window.once('ready-to-show', show);
      window.on('load-failed', (error) => {
        console.error('Todo独立窗口加载失败:', error);
        show(); // so that the user sees it
      });
      window.on('console-message', (level, text) => {
        if (level === 'error') console.error('Todo独立窗口控制台错误:', text);
      });

      // Unlike the note, card and file windows, which use `requirePage`, this one stays open when
      // its page fails.
      await waitForPage(window);
      console.log('Todo窗口创建成功:', windowId);
      return { windowId };
    });
  }
}
