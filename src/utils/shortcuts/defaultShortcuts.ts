/*
 * Builds the table of default shortcuts from the shared commands and from keys that are listed
 * here. Its order carries meaning: the manager goes through the entries in this order when several
 * have the pressed key. Entries made by `builtIn` are marked read-only, those made by `row` are
 * not, and an empty key matches no key press until the user sets one.
 */
import { GLOBAL_COMMANDS, PANEL_COMMANDS, row, toShortcutTable } from '../../../common/commands';
import type { ShortcutEntry, ShortcutTable } from '../../../common/types/system/shortcut';

/**
 * Taken out of the panels so that it can stand after the headings.
 */
const { commandPalette, ...panels } = PANEL_COMMANDS;

/** Every key that a user can see or change. The order is that of the settings, and of who is asked first. */
export const DEFAULT_SHORTCUTS = toShortcutTable([
  ...Object.values(GLOBAL_COMMANDS),
  ...Object.values(panels),
  builtIn('editor.paragraph', 'CmdOrCtrl+0', '设为正文', '将当前块切换为正文段落'),
  ...['一', '二', '三', '四', '五', '六'].map((rank, index) => {
    // The index starts at 0, so "三" at index 2 gives `editor.heading3` with CmdOrCtrl+3.
    const level = index + 1;
    const description = `将当前块切换为${rank}级标题；再次按下回到正文`;
    return builtIn(`editor.heading${level}`, `CmdOrCtrl+${level}`, `设为标题 ${level}`, description);
  }),
  commandPalette,
  builtIn('basics.undo', 'Ctrl+Z', '撤销'),
  builtIn('basics.redo', 'Ctrl+Shift+Z', '重做'),
  builtIn('basics.selectAll', 'Ctrl+A', '全选'),
  builtIn('basics.copy', 'Ctrl+C', '复制'),
  builtIn('basics.cut', 'Ctrl+X', '剪切'),
  builtIn('basics.paste', 'Ctrl+V', '粘贴'),
  row('basics.save', 'Ctrl+S', '保存笔记'),
  builtIn('format.bold', 'Ctrl+B', '粗体'),
  builtIn('format.italic', 'Ctrl+I', '斜体'),
  builtIn('format.underline', 'Ctrl+U', '下划线'),
  row('format.strike', '', '删除线'),
  row('format.inlineCode', '', '行内代码'),
  row('format.highlight', '', '高亮'),
  row('format.codeBlock', '', '代码块'),
  row('format.bulletList', '', '无序列表'),
  row('format.orderedList', '', '有序列表'),
  row('format.blockquote', '', '引用'),
  row('format.horizontalRule', '', '分割线'),
]);

export function resetShortcutsToDefault(): ShortcutTable {
  // A new table, so replacing an entry in it leaves the defaults as they are. The entries
  // themselves are shared.
  return { ...DEFAULT_SHORTCUTS };
}

/** An editor handles these keys itself. */
function builtIn(...parts: Parameters<typeof row>): ShortcutEntry {
  return { ...row(...parts), readOnly: true };
}
