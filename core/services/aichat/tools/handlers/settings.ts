import { type CatalogSetting, SETTINGS_CATALOG } from '../../../../../common/chat/settingsCatalog';
import { errorMessage } from '../../../../utils/errorMessage';
import { summarizeChanges, validateChanges } from '../settingsChanges';
import type { ToolServices, Tools } from '../types';

export const settingTools: Tools = {
  get_settings(_args, services) {
    return {
      settings: SETTINGS_CATALOG.map((setting) => ({ ...setting, value: readValue(setting, services) })),
    };
  },

  /** Writes nothing: most of these settings live in the page, which applies the answer. */
  update_settings({ changes }) {
    try {
      const settingsChanges = validateChanges(changes);
      return { success: true, settingsChanges, message: summarizeChanges(settingsChanges) };
    } catch (error) {
      return { success: false, error: errorMessage(error) };
    }
  },
};

function readValue(setting: CatalogSetting, { settingDAO, appSettings }: ToolServices): unknown {
  if (setting.store === 'database') return settingDAO.get(setting.key)?.value ?? setting.default;
  return appSettings[setting.key] ?? null;
}
