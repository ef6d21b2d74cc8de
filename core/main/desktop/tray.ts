/*
 * Puts an icon with a menu into the system's panel and ties both to the main window. The picture
 * is looked up first, since without one no tray is asked for. The menu is built once, yet its
 * entries look for the main window only when they are clicked. A failure is logged and ends as
 * undefined, so the caller has to get along without a tray.
 */
import { GLOBAL_COMMANDS } from '../../../common/commands';
import { errorMessage } from '../../../common/errorMessage';
import type { DesktopWindow, MenuItem, Picture, Shell, Tray } from '../../shell';
import { findResource, type MainWindow } from './mainWindow';
import { trimMargin } from './trimMargin';

const MENU_BAR_SIZE = 16;
const PANEL_SIZE = 32;

interface TrayParts {
  readonly shell: Shell;
  readonly mainWindow: MainWindow;
  /** As its key does: the user may be writing in the main window, and types on. */
  readonly startQuickNote: () => void;
}

/** The program's icon in the system's panel. Without it the program goes on. */
export async function createTray(parts: TrayParts): Promise<Tray | undefined> {
  const { shell, mainWindow } = parts;
  try {
    const icon = findIcon(shell);
    if (!icon) {
      console.error('[Tray] 图标文件无法加载，系统托盘不可用');
      return undefined;
    }
    const tray = await shell.createTray({ icon, toolTip: 'Zezar', menu: buildMenu(parts) });
    tray.on('double-click', () => {
      const window = mainWindow.current;
      // A minimised window is tested apart from a hidden one: the double click then brings it back
      // instead of hiding it.
      if (window?.isVisible() && !window.isMinimized()) window.hide();
      else mainWindow.bringForward();
    });
    console.log('系统托盘创建成功');
    return tray;
  } catch (error) {
    console.warn('创建系统托盘失败:', errorMessage(error));
    return undefined;
  }
}

function buildMenu({ shell, mainWindow, startQuickNote }: TrayParts): readonly MenuItem[] {
  // The window is looked up at the click and not when the menu is built, so an entry does nothing
  // while there is none and still works after it was replaced.
  const withWindow = (act: (window: DesktopWindow) => void) => () => {
    if (mainWindow.current) act(mainWindow.current);
  };
  const ask = (event: 'create-new-note' | 'open-settings') =>
    withWindow((window) => {
      window.send(event, undefined);
      mainWindow.bringForward();
    });
  const { newNote, quickInput, quit } = GLOBAL_COMMANDS;
  return [
    { label: '显示主窗口', click: () => mainWindow.bringForward() },
    { label: '隐藏窗口', click: withWindow((window) => window.hide()) },
    { type: 'separator' },
    { label: newNote.name, accelerator: newNote.defaultKey, click: ask('create-new-note') },
    { label: quickInput.name, accelerator: quickInput.defaultKey, click: startQuickNote },
    { type: 'separator' },
    { label: '设置', click: ask('open-settings') },
    { type: 'separator' },
    { label: quit.name, accelerator: quit.defaultKey, click: () => shell.program.quit() },
  ];
}

function findIcon(shell: Shell): Picture | undefined {
  const isMac = shell.program.platform === 'darwin';
  const read = (...names: readonly string[]) => {
    const file = findResource(shell, ...names);
    const picture = file ? shell.pictures.fromFile(file) : undefined;
    // An empty picture counts as a missing one, so that the search goes on to the next candidate.
    return picture?.isEmpty() ? undefined : picture;
  };
  const forMenuBar = isMac ? read('logomac.png') : undefined;
  // The margin goes before the scaling, or it would take up part of the few pixels that the menu
  // bar has.
  if (forMenuBar) return fitMenuBar(trimMargin(forMenuBar)).asTemplate();
  const icon = read('build', 'logo.ico');
  if (icon) return icon;
  const size = isMac ? MENU_BAR_SIZE : PANEL_SIZE;
  const logo = read('logo.png')?.resize({ width: size, height: size });
  return isMac ? logo?.asTemplate() : logo;
}

function fitMenuBar(picture: Picture): Picture {
  const { width, height } = picture.getSize();
  // The smaller factor keeps the proportions and both sides within 16: 64 by 32 gives 0.25 and
  // becomes 16 by 8. At 400 by 10 the height would round to 0, so it is held at 1.
  const factor = Math.min(MENU_BAR_SIZE / width, MENU_BAR_SIZE / height);
  const fit = (side: number) => Math.max(1, Math.round(side * factor));
  return picture.resize({ width: fit(width), height: fit(height) });
}
