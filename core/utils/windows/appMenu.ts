/*
 * Builds the macOS menu bar and hands it to the shell; on other platforms nothing is set. One
 * `command` helper is made per installation and passed to the builders whose entries belong to the
 * main window's page, and their clicks all end in `sendCommand`. Entries with a role carry just
 * its name and a label, and the help menu acts on the shell directly, so it works without a main
 * window.
 */
import { GLOBAL_COMMANDS, PANEL_COMMANDS } from '../../../common/commands';
import { PROJECT } from '../../../common/projectAddresses';
import type { MenuCommand } from '../../../common/types/system/menuCommand';
import { type DesktopWindow, getShell, type MenuItem, type Shell } from '../../shell';
import { bringForward } from './bringForward';

interface AppMenuParts {
  /**
   * Asked anew at each click, so a main window that is opened or replaced after the installation
   * is still found.
   */
  readonly getMainWindow: () => DesktopWindow | undefined;
  /** Adds what developers need. */
  readonly isDev?: boolean;
  readonly shell?: Shell;
}

/** macOS: the menu at the top of the screen. The program's own entries are carried out by the main window's page. */
export function installAppMenu({ getMainWindow, isDev = false, shell = getShell() }: AppMenuParts): void {
  if (shell.program.platform !== 'darwin') return;
  // A key such as `CmdOrCtrl+N` becomes `Cmd+N`, while `Cmd+O` stays as it is and an entry without
  // a key gets none.
  const command: CommandItem = (label, order, accelerator) => ({
    label,
    accelerator: accelerator?.replace('CmdOrCtrl', 'Cmd'),
    click: () => sendCommand(getMainWindow(), order),
  });
  shell.setApplicationMenu([
    submenu('Zezar', buildProgramMenu(command)),
    submenu('文件', buildFileMenu(command)),
    submenu('编辑', EDIT_MENU),
    submenu('视图', buildViewMenu(command, isDev)),
    submenu('窗口', WINDOW_MENU),
    submenu('帮助', buildHelpMenu(shell)),
  ]);
}

/**
 * The key is only shown. Pages and system-wide shortcuts hear Cmd+N themselves: two notes would come of it if the menu
 * did so too.
 */
type CommandItem = (label: string, order: MenuCommand, accelerator?: string) => MenuItem;

/**
 * Has to stand above the constant menus: they read it while the module loads, and a `const`
 * declared further down would throw there.
 */
const SEPARATOR: MenuItem = { type: 'separator' };

function buildProgramMenu(command: CommandItem): readonly MenuItem[] {
  return [
    role('about', '关于 Zezar'),
    command('检查更新…', { command: 'check-updates' }),
    SEPARATOR,
    command('设置…', { command: 'open-settings' }, 'Cmd+,'),
    SEPARATOR,
    role('services', '服务'),
    SEPARATOR,
    role('hide', '隐藏 Zezar'),
    role('hideOthers', '隐藏其他'),
    role('unhide', '全部显示'),
    SEPARATOR,
    role('quit', '退出 Zezar'),
  ];
}

function buildFileMenu(command: CommandItem): readonly MenuItem[] {
  // Names and keys come from the shared command table, so a change there shows in this menu too.
  const { newNote, newTodo, quickInput } = GLOBAL_COMMANDS;
  return [
    command(newNote.name, { command: 'new-note' }, newNote.defaultKey),
    command('新建白板', { command: 'new-whiteboard' }),
    command(newTodo.name, { command: 'new-todo' }, newTodo.defaultKey),
    command(quickInput.name, { command: 'quick-input' }, quickInput.defaultKey),
    SEPARATOR,
    command('打开文件…', { command: 'open-file' }, 'Cmd+O'),
    SEPARATOR,
    role('close', '关闭窗口'),
  ];
}

const EDIT_MENU: readonly MenuItem[] = [
  role('undo', '撤销'),
  role('redo', '重做'),
  SEPARATOR,
  role('cut', '剪切'),
  role('copy', '拷贝'),
  role('paste', '粘贴'),
  role('pasteAndMatchStyle', '粘贴并匹配样式'),
  role('delete', '删除'),
  role('selectAll', '全选'),
  SEPARATOR,
  submenu('语音', [role('startSpeaking', '开始朗读'), role('stopSpeaking', '停止朗读')]),
];

/**
 * The separator for the developers' entries is added together with them; otherwise the menu would
 * end in a bare line.
 */
function buildViewMenu(command: CommandItem, isDev: boolean): readonly MenuItem[] {
  return [
    command('笔记', { command: 'view', payload: 'notes' }),
    command('待办', { command: 'view', payload: 'todo' }),
    command('日历', { command: 'view', payload: 'calendar' }),
    command('时间轴', { command: 'view', payload: 'timeline' }),
    command('AI', { command: 'view', payload: 'ai' }),
    SEPARATOR,
    command('命令面板', { command: 'command-palette' }, PANEL_COMMANDS.commandPalette.defaultKey),
    command('问 AI', { command: 'ai-panel' }, PANEL_COMMANDS.aiCommandCenter.defaultKey),
    command('笔记导航 / 书签', { command: 'note-navigator' }, PANEL_COMMANDS.noteNavigator.defaultKey),
    command('显示 / 隐藏侧边栏', { command: 'toggle-sidebar' }),
    SEPARATOR,
    role('resetZoom', '实际大小'),
    role('zoomIn', '放大'),
    role('zoomOut', '缩小'),
    SEPARATOR,
    role('togglefullscreen', '进入 / 退出全屏'),
    ...(isDev ? [SEPARATOR, role('reload', '重新载入'), role('toggleDevTools', '开发者工具')] : []),
  ];
}

const WINDOW_MENU: readonly MenuItem[] = [
  role('minimize', '最小化'),
  role('zoom', '缩放'),
  SEPARATOR,
  role('front', '前置全部窗口'),
];

function buildHelpMenu({ system, program }: Shell): readonly MenuItem[] {
  const link = (label: string, address: string): MenuItem => ({
    label,
    // Nobody waits for a click's result, so a rejected promise has to be caught here.
    click: () => {
      system.openExternal(address).catch((error) => console.error('打开链接失败:', error));
    },
  });
  const openUserData = async () => {
    // A failure to open the folder comes back as the answer, so it has to be looked at; catching
    // errors alone would miss it.
    const error = await system.openPath(program.getPath('userData'));
    if (error) console.error('打开日志文件夹失败:', error);
  };
  return [
    link('项目主页', PROJECT.page),
    link('版本更新说明', PROJECT.releases),
    link('反馈问题', PROJECT.issues),
    SEPARATOR,
    { label: '打开日志文件夹', click: openUserData },
  ];
}

/**
 * The menu can be used while no main window exists or after it was destroyed. The command is then
 * dropped, not kept for the next window.
 */
function sendCommand(window: DesktopWindow | undefined, command: MenuCommand): void {
  if (!window || window.isDestroyed()) return;
  bringForward(window);
  window.send('app-menu:command', command);
}

/**
 * The name is a plain string, so the compiler won't notice a misspelt role. Being a function
 * declaration, this can already be called by the constant menus above.
 */
function role(name: string, label: string): MenuItem {
  return { type: 'role', role: name, label };
}

function submenu(label: string, items: readonly MenuItem[]): MenuItem {
  return { type: 'submenu', label, items };
}
