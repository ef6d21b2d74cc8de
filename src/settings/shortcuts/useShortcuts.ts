/*
 * Keeps the shortcut table on the settings page in step with the page's manager and the core.
 * Loading reads the manager, which is initialised first if it holds nothing, and falls back to the
 * defaults. An edit is checked against the manager's table, put into the manager, sent over the
 * bridge and shown only after that. If the save fails, the old entry goes back into the manager
 * and the table is loaded again. A reset shows the defaults at once and stores them afterwards.
 */
import { useCallback, useEffect, useState } from 'react';
import type { ShortcutEntry, ShortcutTable } from '../../../common/types/system/shortcut';
import { findBridge } from '../../api/bridge';
import { translate } from '../../i18n/translate';
import { onSynced } from '../../store/onSynced';
import { useError } from '../../ui/notify/useError';
import { debugLogger } from '../../utils/debugLogger';
import { DEFAULT_SHORTCUTS, resetShortcutsToDefault } from '../../utils/shortcuts/defaultShortcuts';
import { shortcutManager } from '../../utils/shortcuts/ShortcutManager';
import { checkShortcutConflict } from '../../utils/shortcuts/shortcutConflicts';
import { useSettingsPage } from '../shared/useSettingsPage';

/** What is wrong with the key that was last tried, by shortcut id. */
export type ShortcutWarnings = Readonly<Record<string, string | undefined>>;

/** The user's keys. A change goes to the page's own manager and to the core, which stores it. */
export function useShortcuts() {
  const { showSnackbar } = useSettingsPage();
  const { showError } = useError();
  const [shortcuts, setShortcuts] = useState(() => heldByManager() ?? DEFAULT_SHORTCUTS);
  const [warnings, setWarnings] = useState<ShortcutWarnings>({});

  const loadShortcuts = useCallback(async () => {
    try {
      setShortcuts(await readShortcuts());
    } catch (error) {
      console.error('Failed to load shortcuts:', error);
      showError(undefined, '加载快捷键失败');
      setShortcuts(DEFAULT_SHORTCUTS);
    }
  }, [showError]);
  // After a sync the manager is initialised again before loading, because readShortcuts leaves a
  // manager that already holds keys as it is and would show the old ones. What onSynced returns
  // serves as the effect's cleanup.
  useEffect(() => {
    void loadShortcuts();
    return onSynced(() => void shortcutManager.initialize().then(loadShortcuts));
  }, [loadShortcuts]);

  const warn = (id: string, warning?: string) => {
    // A call without a warning stores undefined under the id, which clears what an earlier try
    // left there.
    setWarnings((others) => ({ ...others, [id]: warning }));
    if (warning) showSnackbar(warning, 'warning');
  };

  const updateShortcutKey = async (id: string, combination: string) => {
    // The manager already has a change whose save is still under way.
    const present = heldByManager() ?? shortcuts;
    const entry = present[id];
    if (!entry || entry.readOnly) return;
    // Only the first conflict is named. It ends the change here, before the manager or the core
    // hears of it.
    const [conflict] = checkShortcutConflict(combination, present, id);
    warn(id, conflict && translate('settings.shortcutConflict', { name: conflict.name ?? conflict.id }));
    if (conflict) return;
    try {
      const changed = { ...entry, id, currentKey: combination };
      const { isRefused } = await saveShortcut(changed, present);
      // Built on the table shown at that moment, not on `present`, so that two saves that overlap
      // do not undo each other on the page.
      setShortcuts((shown) => ({ ...shown, [id]: changed }));
      if (isRefused) warn(id, translate('settings.shortcutRefused'));
      else showSnackbar(translate('settings.shortcutUpdated'), 'success');
    } catch (error) {
      console.error('Failed to update shortcut:', error);
      // The manager took the new key before the core answered. The entry from before the change
      // goes back first, since loadShortcuts below reads from the manager.
      shortcutManager.updateShortcuts({ [id]: entry }, false);
      showError(undefined, '保存快捷键失败');
      showSnackbar(translate('settings.shortcutUpdateFailed'), 'error');
      await loadShortcuts();
    }
  };

  const resetAllShortcutKeys = async () => {
    const defaults = resetShortcutsToDefault();
    setShortcuts(defaults);
    setWarnings({});
    try {
      await saveDefaults(defaults);
      showSnackbar(translate('settings.shortcutsReset'), 'success');
    } catch (error) {
      console.error('Failed to reset shortcuts:', error);
      showSnackbar(translate('settings.shortcutsResetFailed'), 'error');
    }
  };

  return { shortcuts, warnings, updateShortcutKey, resetAllShortcutKeys };
}

/** The manager's keys under the catalogue's names: a table that the core stored has names of its own. */
function heldByManager(): ShortcutTable | undefined {
  const { isInitialized, shortcuts } = shortcutManager;
  // A manager that is not ready and one without keys both count as holding nothing, so callers can
  // fall back with `??`.
  if (!isInitialized || Object.keys(shortcuts).length === 0) return undefined;
  // Later spreads win: the catalogue's fields replace the stored ones, then the user's key is put
  // back. A stored name 'A' with key 'Ctrl+K' and a catalogue name 'B' with 'Ctrl+J' give 'B' with
  // 'Ctrl+K'. An id that the catalogue lacks keeps its stored fields, since spreading undefined
  // adds nothing.
  return Object.fromEntries(
    Object.entries(shortcuts).map(([id, entry]) => [
      id,
      { ...entry, ...DEFAULT_SHORTCUTS[id], currentKey: entry.currentKey },
    ]),
  );
}

async function readShortcuts(): Promise<ShortcutTable> {
  if (!heldByManager()) await shortcutManager.initialize();
  const held = heldByManager();
  if (!held) console.warn('ShortcutManager shortcuts is empty, using default shortcuts');
  return held ?? DEFAULT_SHORTCUTS;
}

/** A system-wide key that the system refuses is stored all the same. */
async function saveShortcut(
  entry: ShortcutEntry,
  others: ShortcutTable,
): Promise<{ readonly isRefused: boolean }> {
  const { id, currentKey, action } = entry;
  const table = { ...others, [id]: entry };
  // Done before the first await, so that a second edit begun during this save starts from a table
  // that already has this change.
  shortcutManager.updateShortcuts(table, false);
  try {
    // Without a bridge the answer is undefined, which counts neither as a failure nor as a
    // refusal.
    const answer = await findBridge()?.shortcuts?.update(id, currentKey, action, table);
    if (answer?.success === false) {
      console.error(`更新快捷键 ${id} 失败:`, answer.error);
      throw new Error(answer.error || '更新快捷键失败');
    }
    debugLogger.debug(`快捷键 ${id} 已成功更新并保存`);
    return { isRefused: answer?.keyRefused === true };
  } catch (error) {
    console.error(`保存快捷键 ${id} 失败:`, error);
    throw error;
  }
}

async function saveDefaults(defaults: ShortcutTable): Promise<void> {
  shortcutManager.updateShortcuts(defaults, false);
  const stored = await findBridge()?.settings?.set('shortcuts', defaults);
  // A failed store throws here, so the core is asked to reset its shortcuts only once the defaults
  // are stored.
  if (stored?.success === false) throw new Error(stored.error);
  const reset = await findBridge()?.shortcuts?.resetAll();
  if (reset?.success === false) throw new Error(reset.error);
}
