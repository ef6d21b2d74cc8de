import type { ShortcutEntry, ShortcutTable } from './types/system/shortcut';

/** A page has the one, the core the other. */
const { navigator, process }: { [name in 'navigator' | 'process']?: { platform: string } } = globalThis;
const isMac = /^(Mac|darwin)/.test((navigator ?? process)?.platform ?? '');

/**
 * One row for each command: its id among the shortcuts, the key of a new user, name, description, and the action that stored
 * tables name. Menus, the tray and the palette read the same row. These keys work while any program has the focus.
 */
export const GLOBAL_COMMANDS = {
  newNote: row('global.newNote', 'CmdOrCtrl+N', '新建笔记', '创建一个新的笔记', 'new-note'),
  quickInput: row('global.quickInput', 'CmdOrCtrl+Shift+N', '快速输入', '打开快速输入窗口', 'quick-input'),
  newTodo: row('global.newTodo', 'CmdOrCtrl+T', '新建待办', '创建一个新的待办事项', 'new-todo'),
  quit: row('global.quit', isMac ? 'Cmd+Q' : 'Ctrl+Q', '退出应用', '退出 Zezar 应用', 'quit-app'),
};

/** The floating panels. Their keys work in the program's own windows. */
export const PANEL_COMMANDS = {
  aiCommandCenter: row(
    'panels.aiCommandCenter',
    'CmdOrCtrl+K',
    '切换问 AI 窗口',
    '在非输入区域打开或关闭悬浮问 AI 窗口',
  ),
  noteNavigator: row('panels.noteNavigator', 'CmdOrCtrl+J', '切换笔记导航/书签', '打开或关闭笔记导航/书签'),
  commandPalette: row('panels.commandPalette', 'CmdOrCtrl+Shift+P', '打开命令面板', '打开命令面板并搜索命令'),
};

export type GlobalAction = NonNullable<(typeof GLOBAL_COMMANDS)[keyof typeof GLOBAL_COMMANDS]['action']>;

/** Nothing for one that only the core can do. */
export function findPageAction(action: unknown): Exclude<GlobalAction, 'quit-app'> | undefined {
  const known = Object.values(GLOBAL_COMMANDS).find((command) => command.action === action)?.action;
  return known === 'quit-app' ? undefined : known;
}

/** An entry for a table of shortcuts. */
export function row<Action extends string>(
  id: string,
  key: string,
  name: string,
  description?: string,
  action?: Action,
) {
  const category = id.slice(0, id.indexOf('.'));
  const type: ShortcutEntry['type'] = category === 'global' ? 'global' : 'local';
  const details = { ...(description && { description }), ...(action && { action }) };
  return { id, name, category, defaultKey: key, currentKey: key, type, ...details };
}

export function toShortcutTable(rows: readonly ShortcutEntry[]): ShortcutTable {
  return Object.fromEntries(rows.map((entry) => [entry.id, entry]));
}
