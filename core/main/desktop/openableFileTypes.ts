import { errorMessage } from '../../../common/errorMessage';
import type { SettingDAO } from '../../dao/SettingDAO';
import { LEGACY_KNOWN_TYPES, setEnabledFileTypes } from '../../services/externalFiles/ExternalFileService';

/** Takes up which kinds of file the user wants opened here. An empty list is a choice too. Never fails. */
export function restoreOpenableFileTypes(settings: SettingDAO | undefined): void {
  const readList = (key: string): string | readonly string[] | undefined => {
    const value = settings?.get(key)?.value;
    return typeof value === 'string' || Array.isArray(value) ? value : undefined;
  };
  try {
    const enabled = readList('openable_file_types');
    if (enabled === undefined) return;
    setEnabledFileTypes(enabled, readList('openable_file_types_known') ?? LEGACY_KNOWN_TYPES);
  } catch (error) {
    console.warn('[Main] 读取可打开文件类型失败:', errorMessage(error));
  }
}
