import { errorMessage } from '../../../common/errorMessage';
import type { NoteWindowOptions } from '../../../common/types/system/window';
import type { DesktopWindow, Shell } from '../../shell';
import { letFinishWord } from '../../utils/windows/letFinishWord';
import { letHear } from '../../utils/windows/letHear';
import { logged } from '../attempt';
import type { SettingsService } from '../settings/SettingsService';
import { guardClose } from './closeGuard';
import { readMinibarMode } from './minibar';
import { placeNear } from './placing';
import { requirePage, type WindowRegistry } from './WindowRegistry';

interface NoteWindow {
  readonly noteId: number;
  readonly windowId: string;
}

/** Tells the main window, whose editor warns of a note that is open elsewhere. */
type TellMainWindow = (event: 'window:created' | 'window:closed', notice: NoteWindow) => void;

const FULL_SIZE = { width: 1000, height: 700 };
/** For a page that hangs. Seen without the keyboard, a window has what is typed for it go to the program in front. */
const SHOW_LIMIT_MS = 10_000;

/** Notes in windows of their own. A note can have several. */
export class NoteWindows {
  private readonly notes = new Map<string, number>();

  constructor(
    private readonly registry: WindowRegistry,
    private readonly shell: Shell,
    private readonly settings: Pick<SettingsService, 'getAllSettings'>,
    private readonly tellMainWindow: TellMainWindow,
    private readonly newNoteLeft: (noteId: number) => void,
  ) {}

  isOpen(noteId: number): boolean {
    return [...this.notes.values()].includes(noteId);
  }

  /** Near the point when both its coordinates are given, else where the system places it. */
  async open(noteId: number, options: NoteWindowOptions = {}): Promise<{ readonly windowId: string }> {
    return logged('创建笔记窗口', async () => {
      const { windowId, window } = await this.create(noteId, options);
      await requirePage(window);
      if (!window.isDestroyed()) {
        this.report(window);
        this.tellMainWindow('window:created', { noteId, windowId });
      }
      console.log('笔记窗口创建成功:', windowId);
      return { windowId };
    });
  }

  private async create(noteId: number, { x, y, isNew }: NoteWindowOptions) {
    const { size, query } = await readMinibarMode(this.settings, FULL_SIZE);
    const point = x !== undefined && y !== undefined && { x, y };
    const place = point && placeNear(point, size, this.shell.screen.getDisplayNearest(point).workArea);
    const windowId = this.registry.makeId(`note-${noteId}`);
    const window = this.registry.add(windowId, {
      ...size,
      ...place,
      icon: this.registry.programIcon,
      takesEarlyWords: true,
      query: { type: 'note', noteId: String(noteId), ...query },
    });

    this.notes.set(windowId, noteId);
    window.on('closed', () => {
      this.notes.delete(windowId);
      if (this.isOpen(noteId)) return;
      if (isNew) this.newNoteLeft(noteId);
      this.tellMainWindow('window:closed', { noteId, windowId });
    });
    this.registry.reloadAfterCrash(windowId, window);
    guardClose(window, (error) => this.refuseToClose(error));
    window.on('address-refused', ({ url, reason }) => {
      if (reason === 'window') console.log('[NoteWindow] 拦截新窗口请求:', url);
    });
    this.showSoon(window);
    return { windowId, window };
  }

  private showSoon(window: DesktopWindow): void {
    const timer = setTimeout(() => {
      console.warn('窗口显示超时，强制显示');
      // The browser drops what is typed into a page without a picture.
      window.showWithoutFocus();
    }, SHOW_LIMIT_MS);
    window.once('ready-to-show', async () => {
      await letHear(window); // Else the core would get the first keys, and the page what is typed behind them.
      clearTimeout(timer);
      await letFinishWord(this.shell.windows.getFocused());
      if (!window.isDestroyed()) window.show();
    });
    window.once('closed', () => clearTimeout(timer));
    if (!this.shell.program.isPackaged) window.once('show', () => window.openInspector());
  }

  private refuseToClose(error: unknown): void {
    console.error('保存失败，保留笔记窗口:', error);
    this.shell.dialogs
      .showErrorBox('尚未关闭笔记', errorMessage(error))
      .catch((failure) => console.error('无法显示提示:', failure));
  }

  private report(window: DesktopWindow): void {
    window.on('load-failed', (error) => console.error('独立窗口加载失败:', error));
    window.on('console-message', (level, text) => {
      console.log(`[独立窗口-${level === 'debug' ? 'verbose' : level}] ${text}`);
    });
  }
}
