/*
 * Turns the flat list of commands and a query into the groups to draw. Filtering keeps the given
 * order, so commands stand within a group as they were passed in.
 */
import type { PaletteCommand } from './paletteCommand';

export interface CommandGroup {
  readonly category: string;
  readonly commands: readonly PaletteCommand[];
}

const PALETTE_CATEGORY_ORDER: readonly string[] = ['笔记', '视图', '系统', '插件'];

/** The commands that hold the query, in the groups and the order in which they are shown. */
export function findCommands(commands: readonly PaletteCommand[], query: string): readonly CommandGroup[] {
  // A blank query becomes the empty string, which every text contains, so all commands stay.
  const wanted = query.trim() ? query.toLowerCase() : '';
  const kept = commands.filter(({ title, description, category }) =>
    [title, description, category].some((text) => text.toLowerCase().includes(wanted)),
  );
  // A Set keeps the first place of a value, so the fixed categories lead and the others follow
  // sorted, as 剪藏, 文件, 组件.
  const categories = new Set([...PALETTE_CATEGORY_ORDER, ...kept.map(categoryOf).sort()]);
  return [...categories]
    .map((category) => ({ category, commands: kept.filter((command) => categoryOf(command) === category) }))
    .filter((group) => group.commands.length > 0);
}

const categoryOf = ({ category }: PaletteCommand) => category || '其他';
