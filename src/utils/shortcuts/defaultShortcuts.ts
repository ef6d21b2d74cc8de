import type { ShortcutEntry, ShortcutTable } from '../../../common/types/system/shortcut';

type Details = Pick<ShortcutEntry, 'description' | 'action' | 'readOnly'>;
type Row = readonly [id: string, key: string, name: string, details?: Details];

/** An editor handles these keys itself. */
const BUILT_IN: Details = { readOnly: true };

/** As in the core's table. */
const QUIT = globalThis.navigator?.platform.startsWith('Mac') ? 'Cmd+Q' : 'Ctrl+Q';

const ROWS: readonly Row[] = [
  // The core acts on these four, so their ids and actions are the same there.
  ['global.newNote', 'CmdOrCtrl+N', '新建笔记', { description: '创建一个新的笔记', action: 'new-note' }],
  [
    'global.quickInput',
    'CmdOrCtrl+Shift+N',
    '快速输入',
    { description: '打开快速输入窗口', action: 'quick-input' },
  ],
  ['global.newTodo', 'CmdOrCtrl+T', '新建待办', { description: '创建一个新的待办事项', action: 'new-todo' }],
  ['global.quit', QUIT, '退出应用', { description: '退出 Zezar 应用', action: 'quit-app' }],
  [
    'panels.aiCommandCenter',
    'CmdOrCtrl+K',
    '切换问 AI 窗口',
    { description: '在非输入区域打开或关闭悬浮问 AI 窗口' },
  ],
  ['panels.noteNavigator', 'CmdOrCtrl+J', '切换笔记导航/书签', { description: '打开或关闭笔记导航/书签' }],
  ['editor.paragraph', 'CmdOrCtrl+0', '设为正文', { ...BUILT_IN, description: '将当前块切换为正文段落' }],
  ...['一', '二', '三', '四', '五', '六'].map((rank, index): Row => {
    const level = index + 1;
    const description = `将当前块切换为${rank}级标题；再次按下回到正文`;
    return [
      `editor.heading${level}`,
      `CmdOrCtrl+${level}`,
      `设为标题 ${level}`,
      { ...BUILT_IN, description },
    ];
  }),
  ['panels.commandPalette', 'CmdOrCtrl+Shift+P', '打开命令面板', { description: '打开命令面板并搜索命令' }],
  ['basics.undo', 'Ctrl+Z', '撤销', BUILT_IN],
  ['basics.redo', 'Ctrl+Shift+Z', '重做', BUILT_IN],
  ['basics.selectAll', 'Ctrl+A', '全选', BUILT_IN],
  ['basics.copy', 'Ctrl+C', '复制', BUILT_IN],
  ['basics.cut', 'Ctrl+X', '剪切', BUILT_IN],
  ['basics.paste', 'Ctrl+V', '粘贴', BUILT_IN],
  ['basics.save', 'Ctrl+S', '保存笔记'],
  ['format.bold', 'Ctrl+B', '粗体', BUILT_IN],
  ['format.italic', 'Ctrl+I', '斜体', BUILT_IN],
  ['format.underline', 'Ctrl+U', '下划线', BUILT_IN],
  ['format.strike', '', '删除线'],
  ['format.inlineCode', '', '行内代码'],
  ['format.highlight', '', '高亮'],
  ['format.codeBlock', '', '代码块'],
  ['format.bulletList', '', '无序列表'],
  ['format.orderedList', '', '有序列表'],
  ['format.blockquote', '', '引用'],
  ['format.horizontalRule', '', '分割线'],
];

/** Every key that a user can see or change. The order is that of the settings, and of who is asked first. */
export const DEFAULT_SHORTCUTS: ShortcutTable = Object.fromEntries(ROWS.map((row) => [row[0], toEntry(row)]));

export function resetShortcutsToDefault(): ShortcutTable {
  return Object.fromEntries(
    Object.entries(DEFAULT_SHORTCUTS).map(([id, entry]) => [id, { ...entry, currentKey: entry.defaultKey }]),
  );
}

function toEntry([id, key, name, details]: Row): ShortcutEntry {
  const category = id.slice(0, id.indexOf('.'));
  const type = category === 'global' ? 'global' : 'local';
  return { id, name, category, defaultKey: key, currentKey: key, type, ...details };
}
