export { DEFAULT_SHORTCUTS, SHORTCUT_CATEGORIES } from './defaultShortcuts';
export { formatShortcut, normalizeShortcut, parseShortcut, validateShortcut } from './keyTexts';
export { readShortcutTable } from './readShortcutTable';
export {
  checkShortcutConflict,
  getShortcutsByCategory,
  resetShortcutsToDefault,
} from './tables';
