export { DEFAULT_SHORTCUTS } from './defaultShortcuts';
export { readShortcutTable } from './readShortcutTable';
export { resetShortcutsToDefault } from './tables';
