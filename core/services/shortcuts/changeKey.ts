import type { ShortcutAction, ShortcutTable } from '../../../common/types/system/shortcut';

/** The table with another key for one shortcut, which is added when it is not there. */
export function changeKey(
  table: ShortcutTable,
  id: string,
  key: string,
  action: ShortcutAction | undefined,
): ShortcutTable {
  const entry = table[id];
  if (entry) return { ...table, [id]: { ...entry, currentKey: key } };
  console.warn(`快捷键 ${id} 不存在于配置中，创建新配置`);
  const type = typeof action === 'object' ? 'local' : 'global';
  return { ...table, [id]: { id, currentKey: key, defaultKey: key, type, action } };
}
