import type { ShortcutEntry, ShortcutTable } from '../../../common/types/system/shortcut';

/** What the settings page calls the categories. */
export const SHORTCUT_CATEGORIES = {
  global: { name: '全局快捷键', description: '在任何地方都可以使用的快捷键' },
  panels: { name: '面板与导航', description: '控制问 AI、命令面板等应用级浮层与入口' },
  editor: { name: '编辑器快捷键', description: '在笔记编辑器中使用的快捷键' },
} as const;

const QUIT = process.platform === 'darwin' ? 'Cmd+Q' : 'Ctrl+Q';

type Row = readonly [id: string, key: string, name: string, description: string, action?: string];

const ROWS: readonly Row[] = [
  ['global.newNote', 'CmdOrCtrl+N', '新建笔记', '创建一个新的笔记', 'new-note'],
  ['global.quickInput', 'CmdOrCtrl+Shift+N', '快速输入', '打开快速输入窗口', 'quick-input'],
  ['global.quit', QUIT, '退出应用', '退出Zezar应用', 'quit-app'],
  ['global.newTodo', 'CmdOrCtrl+T', '新建待办', '创建一个新的待办事项', 'new-todo'],
  ['panels.aiCommandCenter', 'CmdOrCtrl+K', '切换问 AI 窗口', '在非输入区域打开或关闭悬浮问 AI 窗口'],
  [
    'panels.aiCommandCenterWhileTyping',
    'CmdOrCtrl+Shift+K',
    '输入时切换问 AI 窗口',
    '即使焦点在输入框中，也可直接打开或关闭悬浮问 AI 窗口',
  ],
  [
    'panels.noteNavigator',
    'CmdOrCtrl+J',
    '切换笔记导航',
    '打开或关闭笔记导航小窗（大纲 / 最近笔记快速跳转）',
  ],
  ['panels.commandPalette', 'CmdOrCtrl+Shift+P', '打开命令面板', '打开命令面板并搜索命令'],
  ['editor.save', 'Ctrl+S', '保存笔记', '保存当前编辑的笔记', 'save-note'],
  ['editor.bold', 'Ctrl+B', '加粗文本', '将选中文本设置为粗体', 'bold-text'],
  ['editor.italic', 'Ctrl+I', '斜体文本', '将选中文本设置为斜体', 'italic-text'],
  ['editor.indent', 'Tab', '缩进文本', '增加文本缩进', 'indent-text'],
];

/** The table of a new user. It is in force whenever no usable one is stored. */
export const DEFAULT_SHORTCUTS: ShortcutTable = Object.fromEntries(ROWS.map((row) => [row[0], toEntry(row)]));

function toEntry([id, key, name, description, action]: Row): ShortcutEntry {
  const category = id.slice(0, id.indexOf('.'));
  const type = category === 'global' ? 'global' : 'local';
  return {
    id,
    name,
    description,
    category,
    defaultKey: key,
    currentKey: key,
    type,
    ...(action && { action }),
  };
}
