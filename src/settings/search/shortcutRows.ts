/*
 * Turns the shortcut categories and then the default shortcuts into keyword rows at import, all
 * with the keyword 热键. The search index appends them to the other rows of the shortcuts tab.
 */
import { DEFAULT_SHORTCUTS } from '../../utils/shortcuts/defaultShortcuts';
import { getShortcutsByCategory, SHORTCUT_CATEGORIES } from '../../utils/shortcuts/shortcutCategories';
import type { KeywordRow } from './keywords';

const groups = Object.values(SHORTCUT_CATEGORIES).map(({ name }): KeywordRow => [name, '热键']);
const shortcuts = Object.values(getShortcutsByCategory(DEFAULT_SHORTCUTS)).flat();

/** Each shortcut can be found by its name. */
export const SHORTCUT_ROWS: readonly KeywordRow[] = [
  ...groups,
  ...shortcuts.map(({ id, name = id }): KeywordRow => [name, '热键']),
];
