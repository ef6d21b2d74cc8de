import type { SettingType, SettingValue, TypedSetting } from '../../../common/types/system/setting';

/** The type under which a value keeps its form. */
export function inferSettingType(value: SettingValue): SettingType {
  if (typeof value === 'boolean') return 'boolean';
  if (typeof value === 'number') return 'number';
  if (Array.isArray(value)) return 'array';
  return typeof value === 'object' && value !== null ? 'object' : 'string';
}

/** Callers give a value alone, or a record with the value and its type. */
export function toTypedSetting(setting: SettingValue | TypedSetting): TypedSetting {
  return isTypedSetting(setting) ? setting : { value: setting, type: inferSettingType(setting) };
}

function isTypedSetting(setting: SettingValue | TypedSetting): setting is TypedSetting {
  return typeof setting === 'object' && setting !== null && 'value' in setting;
}
