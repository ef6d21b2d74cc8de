/*
 * Sorts a table of shortcuts into the groups under which the settings show them. An entry whose
 * category is none of the four appears in no group, and within a group the order of the table
 * stays.
 */
import type { ShortcutEntry, ShortcutTable } from '../../../common/types/system/shortcut';

/** The groups of the settings, in their order. The keys for headings have none. */
export const SHORTCUT_CATEGORIES = {
  global: { name: '全局', description: '在应用的任何地方都可以使用' },
  panels: { name: '面板与导航', description: '控制问 AI、命令面板等应用级浮层与入口' },
  basics: { name: '基础操作', description: '撤销、复制、粘贴等基础操作' },
  format: { name: '文本格式', description: '编辑器中的格式化快捷键' },
} as const;

type ShortcutCategory = keyof typeof SHORTCUT_CATEGORIES;

export function getShortcutsByCategory(
  shortcuts: ShortcutTable,
): Readonly<Record<ShortcutCategory, readonly ShortcutEntry[]>> {
  // The id under which the table holds the entry wins over the one inside it.
  const entries = Object.entries(shortcuts).map(([id, entry]) => ({ ...entry, id }));
  const of = (category: ShortcutCategory) => entries.filter((entry) => entry.category === category);
  return { global: of('global'), panels: of('panels'), basics: of('basics'), format: of('format') };
}
