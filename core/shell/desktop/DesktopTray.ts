import { EventEmitter } from 'node:events';
import type { DesktopCommands, PixelPicture } from '../thread/protocol';
import type { Remote } from '../thread/rpc';
import type { MenuItem, Picture, Tray, TrayEvents, TrayOptions } from '../types';
import { type NumberedMenu, numberMenu } from './menuEntries';

/** The program's icon in the system's panel. */
export class DesktopTray extends EventEmitter<TrayEvents> implements Tray {
  private menu: NumberedMenu;

  private constructor(
    private readonly thread: Remote<DesktopCommands>,
    menu: NumberedMenu,
  ) {
    super();
    this.menu = menu;
  }

  static async create(thread: Remote<DesktopCommands>, options: TrayOptions): Promise<DesktopTray> {
    const menu = numberMenu(options.menu);
    const { toolTip } = options;
    const isShown = await thread.showTray({ icon: toPixels(options.icon), toolTip, menu: menu.entries });
    if (!isShown) throw new Error('This desktop has no tray');
    return new DesktopTray(thread, menu);
  }

  clicked(isDouble: boolean): void {
    this.emit(isDouble ? 'double-click' : 'click');
  }

  menuItemClicked(id: number): void {
    this.menu.click(id);
  }

  setMenu(items: readonly MenuItem[]): void {
    this.menu = numberMenu(items);
    void this.thread.changeTray({ menu: this.menu.entries });
  }

  setToolTip(toolTip: string): void {
    void this.thread.changeTray({ toolTip });
  }

  setIcon(icon: Picture): void {
    void this.thread.changeTray({ icon: toPixels(icon) });
  }

  isShown(): Promise<boolean> {
    return this.thread.isTrayShown();
  }

  destroy(): void {
    void this.thread.removeTray();
  }
}

function toPixels(picture: Picture): PixelPicture {
  return { ...picture.getSize(), pixels: picture.toBitmap() };
}
