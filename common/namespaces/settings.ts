import { ask, listener, request } from '../bridgeMembers';
import type { ResultEnvelope, ResultWith } from '../types/result';
import type {
  SettingChange,
  SettingRecords,
  SettingsExport,
  SettingsImport,
  SettingsStats,
  SettingType,
  SettingValue,
  SettingValues,
  TypedSetting,
} from '../types/system/setting';

export const settingsMembers = {
  get: ask('setting:get')<(key: string) => ResultEnvelope<SettingValue>>(),
  getMultiple: ask('setting:get-multiple')<(keys: readonly string[]) => ResultEnvelope<SettingValues>>(),
  getAll: ask('setting:get-all')<() => ResultEnvelope<SettingValues>>(),
  getByType: ask('setting:get-by-type')<(type: SettingType) => ResultEnvelope<SettingRecords>>(),
  getThemeSettings: ask('setting:get-theme')<() => ResultEnvelope<SettingValues>>(),
  getWindowSettings: ask('setting:get-window')<() => ResultEnvelope<SettingValues>>(),
  getEditorSettings: ask('setting:get-editor')<() => ResultEnvelope<SettingValues>>(),
  /** The value's own type becomes the setting's. Answers the value as it reads back. */
  set: request('setting:set')<(key: string, value: SettingValue) => ResultEnvelope<SettingValue>>(),
  /** Unlike `set`, no rule checks the values. A record with a `value` is read as a typed setting. */
  setMultiple:
    request('setting:set-multiple')<
      (settings: Readonly<Record<string, SettingValue | TypedSetting>>) => ResultEnvelope<SettingRecords>
    >(),
  delete: request('setting:delete')<(key: string) => ResultEnvelope>(),
  deleteMultiple: request('setting:delete-multiple')<(keys: readonly string[]) => ResultEnvelope>(),
  resetAll: request('setting:reset-all')<() => ResultEnvelope<SettingRecords>>(),
  search: ask('setting:search')<(query: string) => ResultEnvelope<SettingRecords>>(),
  getStats: ask('setting:get-stats')<() => ResultEnvelope<SettingsStats>>(),
  export:
    ask('setting:export')<() => ResultWith<{ readonly data: SettingsExport; readonly filename: string }>>(),
  import: request('setting:import')<(settings: SettingsImport) => ResultEnvelope<SettingRecords>>(),
  /** Answers the address of the picture, new for each choice. */
  selectWallpaper: ask('setting:select-wallpaper')<() => ResultEnvelope<string>>(),
  /** `managedBySystem`: only the user can switch it, in the system's own settings. */
  setAutoLaunch:
    request('setting:set-auto-launch')<
      (
        enabled: boolean,
      ) =>
        | { readonly success: true }
        | { readonly success: false; readonly error: string; readonly managedBySystem?: true }
    >(),
  getAutoLaunch: ask('setting:get-auto-launch')<() => boolean>(),
  onSettingChanged: listener('setting:changed')<SettingChange>(),
} as const;
