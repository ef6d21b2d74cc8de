/*
 * Connects the setting channels to the SettingsService. Requests whose arguments already fit a
 * service method go through a table from channel to method name; setting a single value has its
 * own handler, because the page sends no type and the service wants one. Both ways are given a
 * function that reads the service from the table, not the service itself.
 */
import type { ServiceTable } from '../../services/serviceTable';
import type { SettingsService } from '../../services/settings/SettingsService';
import { inferSettingType } from '../../services/settings/typedSetting';
import { getShell } from '../../shell';
import {
  createPassthroughEntries,
  createServicePassthroughHandler,
  type PassthroughTable,
  registerIpcHandlers,
} from '../helpers';

/**
 * The arguments of a request reach the named method as the page sent them, so a channel whose
 * method needs anything more does not belong here.
 */
const SETTING_PASSTHROUGH: PassthroughTable<SettingsService> = {
  'setting:get': 'getSetting',
  'setting:get-multiple': 'getSettings',
  'setting:get-all': 'getAllSettings',
  'setting:get-by-type': 'getSettingsByType',
  'setting:get-theme': 'getThemeSettings',
  'setting:get-window': 'getWindowSettings',
  'setting:get-editor': 'getEditorSettings',
  'setting:set-multiple': 'setSettings',
  'setting:delete': 'deleteSetting',
  'setting:delete-multiple': 'deleteMultipleSettings',
  'setting:reset-all': 'resetToDefaults',
  'setting:search': 'searchSettings',
  'setting:get-stats': 'getSettingsStats',
  'setting:export': 'exportSettings',
  'setting:import': 'importSettings',
  'setting:select-wallpaper': 'selectWallpaper',
};

export function registerSettingHandlers(services: ServiceTable): void {
  registerIpcHandlers(createPassthroughEntries(() => services.settingsService, SETTING_PASSTHROUGH));

  // The type goes in as a third argument after key and value: 0.5 is stored as 'number', [1, 2] as
  // 'array'.
  const setSetting = createServicePassthroughHandler(() => services.settingsService, 'setSetting');
  getShell().channels.handle('setting:set', (sender, key, value) =>
    setSetting(sender, key, value, inferSettingType(value)),
  );
}
