import path from 'node:path';
import type { ResultEnvelope } from '../../../common/types/result';
import type { DesktopWindow, Shell, WindowOptions } from '../../shell';
import { saveWindow } from '../../utils/windows/saveWindows';

interface StartData {
  readonly data: unknown;
  /** The page has it; only a fresh page of the same window may ask again. */
  readonly isHandedOver: boolean;
}

/** The windows beside the main one, under ids of their own, and what is too large for their pages' addresses. */
export class WindowRegistry {
  private readonly open = new Map<string, DesktopWindow>();
  private readonly startData = new Map<string, StartData>();

  constructor(
    private readonly shell: Shell,
    private readonly now: () => number,
  ) {
    shell.windows.on('interrupted', () => {
      for (const id of this.open.keys()) this.offerAgain(id);
    });
  }

  /** In the order in which they were opened. */
  get windows(): ReadonlyMap<string, DesktopWindow> {
    return this.open;
  }

  /** The current time makes an id unique; two windows of the same moment don't share one. */
  makeId(kind: string, suffix = ''): string {
    let time = this.now();
    while (this.open.has(`${kind}-${time}${suffix}`)) time++;
    return `${kind}-${time}${suffix}`;
  }

  /** Opens a hidden window without a frame, which stands in the registry until it has closed. */
  add(
    id: string,
    options: Omit<WindowOptions, 'page' | 'frame' | 'show'>,
    startData?: unknown,
  ): DesktopWindow {
    if (startData !== undefined) this.setStartData(id, startData);
    const window = this.shell.windows.create({ ...options, page: 'standalone', frame: false, show: false });
    this.open.set(id, window);
    window.on('closed', () => {
      if (this.open.get(id) !== window) return;
      this.open.delete(id);
      this.startData.delete(id);
    });
    return window;
  }

  /** Without its page nobody could even close the window. */
  reloadAfterCrash(id: string, window: DesktopWindow): void {
    window.on('page-crashed', () => {
      console.error('独立窗口页面崩溃，重新加载:', id);
      this.offerAgain(id);
      window.reload();
    });
  }

  get programIcon(): string {
    return path.join(this.shell.program.resourcesFolder, 'build', 'logo.ico');
  }

  setStartData(id: string, data: unknown): void {
    this.startData.set(id, { data, isHandedOver: false });
  }

  /** Hands the page of a window its data, once. */
  takeStartData(window: DesktopWindow): ResultEnvelope<unknown> {
    for (const [id, candidate] of this.open) {
      if (candidate !== window) continue;
      const found = this.startData.get(id);
      if (!found || found.isHandedOver) return { success: true };
      this.startData.set(id, { ...found, isHandedOver: true });
      return { success: true, data: found.data };
    }
    return { success: false, error: 'no pending data' };
  }

  /** Fails, and leaves the window open, when its page could not save. */
  async close(id: string): Promise<boolean> {
    const window = this.open.get(id);
    if (!window) return false;
    await saveWindow(window);
    window.close();
    return true;
  }

  private offerAgain(id: string): void {
    const found = this.startData.get(id);
    if (found) this.setStartData(id, found.data);
  }
}

/** Fails when the first page cannot be loaded; a window that was closed meanwhile is no failure. */
export async function waitForPage(window: DesktopWindow): Promise<void> {
  try {
    await window.loaded;
  } catch (error) {
    if (!window.isDestroyed()) throw error;
  }
}

/** The same for windows that are nothing without their page: they go when it fails. */
export async function requirePage(window: DesktopWindow): Promise<void> {
  try {
    await waitForPage(window);
  } catch (error) {
    window.destroy();
    throw error;
  }
}
