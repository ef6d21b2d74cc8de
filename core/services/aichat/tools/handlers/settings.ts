/*
 * Tells the assistant the current settings and checks the changes it proposes. Reading joins each
 * catalogue entry with its value, taken from the database or from what the page sent along;
 * updating returns the accepted changes with a summary in words.
 */
import { type CatalogSetting, SETTINGS_CATALOG } from '../../../../../common/chat/settingsCatalog';
import { errorMessage } from '../../../../../common/errorMessage';
import { acceptChanges, canHideWindows, summarizeChanges } from '../settingsChanges';
import type { ToolServices, Tools } from '../types';

export const settingTools: Tools = {
  async get_settings(_args, services) {
    const settings = SETTINGS_CATALOG.map((setting) => ({ ...setting, value: readValue(setting, services) }));
    if (await canHideWindows()) return { settings };
    // It may be stored as on by another computer.
    const unsupported = { value: false, note: '当前系统不支持' };
    return { settings: settings.map((one) => (one.key === 'hiddenMode' ? { ...one, ...unsupported } : one)) };
  },

  /** Writes nothing: most of these settings live in the page, which applies the answer. */
  async update_settings({ changes }) {
    try {
      const settingsChanges = await acceptChanges(changes);
      return { success: true, settingsChanges, message: summarizeChanges(settingsChanges) };
    } catch (error) {
      // A change that acceptChanges throws for becomes an answer with the reason in it.
      return { success: false, error: errorMessage(error) };
    }
  },
};

function readValue(setting: CatalogSetting, { settingDAO, appSettings }: ToolServices): unknown {
  // A stored false or 0 is kept, as `??` passes on only from null or undefined.
  if (setting.store === 'database') return settingDAO.get(setting.key)?.value ?? setting.default;
  return appSettings[setting.key] ?? null;
}
