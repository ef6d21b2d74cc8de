import { isRecord } from '../../common/isRecord';
import type { SettingsImport, TypedSetting } from '../../common/types/system/setting';

/** Exported settings come back from a file that the user picked: one that holds something else must not be written. */
export function readSettingsImport(data: unknown): SettingsImport['settings'] {
  const settings = isRecord(data) ? data.settings : undefined;
  if (!isRecord(settings) || !holdsSettings(settings)) throw new Error('无效的设置数据格式');
  return settings;
}

function holdsSettings(settings: Readonly<Record<string, unknown>>): settings is SettingsImport['settings'] {
  const entries = Object.values(settings);
  return entries.length > 0 && entries.every(isTypedSetting);
}

/** Any name passes as a type: values of an unknown one are texts. */
function isTypedSetting(entry: unknown): entry is TypedSetting {
  return (
    isRecord(entry) &&
    entry.value !== undefined &&
    isTextOrAbsent(entry.type) &&
    isTextOrAbsent(entry.description)
  );
}

function isTextOrAbsent(value: unknown): boolean {
  return typeof value === 'string' || (value ?? null) === null;
}
