import { GLOBAL_COMMANDS, PANEL_COMMANDS, row, toShortcutTable } from '../../../common/commands';

const { newNote, quickInput, quit, ...others } = GLOBAL_COMMANDS;
const { aiCommandCenter, noteNavigator, ...otherPanels } = PANEL_COMMANDS;

/** The table of a new user, in force whenever no usable one is stored. Those that are stored have its order and its texts. */
export const DEFAULT_SHORTCUTS = toShortcutTable([
  newNote,
  quickInput,
  { ...quit, description: '退出Zezar应用' },
  ...Object.values(others),
  aiCommandCenter,
  row(
    'panels.aiCommandCenterWhileTyping',
    'CmdOrCtrl+Shift+K',
    '输入时切换问 AI 窗口',
    '即使焦点在输入框中，也可直接打开或关闭悬浮问 AI 窗口',
  ),
  {
    ...noteNavigator,
    name: '切换笔记导航',
    description: '打开或关闭笔记导航小窗（大纲 / 最近笔记快速跳转）',
  },
  ...Object.values(otherPanels),
  row('editor.save', 'Ctrl+S', '保存笔记', '保存当前编辑的笔记', 'save-note'),
  row('editor.bold', 'Ctrl+B', '加粗文本', '将选中文本设置为粗体', 'bold-text'),
  row('editor.italic', 'Ctrl+I', '斜体文本', '将选中文本设置为斜体', 'italic-text'),
  row('editor.indent', 'Tab', '缩进文本', '增加文本缩进', 'indent-text'),
]);
