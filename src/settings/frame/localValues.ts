import type { SettingValues } from '../../../common/types/system/setting';
import type { LanguageCode } from '../../i18n/languages';
import type { SettingsCopy } from '../../store/main/settingsCopy';
import { useStore } from '../../store/useStore';

type HeldByStore =
  'theme' | 'maskOpacity' | 'christmasMode' | 'whiteboardStyle' | 'titleBarStyle' | 'editorMode';

/** The settings of the database that go through the page's save path, by their keys there. */
export interface LocalValues extends Pick<SettingsCopy, HeldByStore> {
  readonly autoLaunch: boolean;
  readonly close_to_tray: boolean;
  readonly userAvatar: string;
  readonly userName: string;
  readonly language: LanguageCode;
  readonly customThemeColor: string;
  readonly defaultMinibarMode: boolean;
  readonly hiddenMode: boolean;
  readonly mcpEnabled: boolean;
  readonly noteHistoryEnabled: boolean;
  readonly noteHistoryIntervalSeconds: number;
  readonly noteHistoryLimit: number;
  readonly attachmentMaxSizeMB: number;
}

/** What the window already works with, and for the rest what holds while nothing is stored. */
export function initialValues(): LocalValues {
  const store = useStore.getState();
  return {
    autoLaunch: false,
    close_to_tray: true,
    hiddenMode: false,
    mcpEnabled: false,
    noteHistoryEnabled: false,
    noteHistoryIntervalSeconds: 60,
    noteHistoryLimit: 50,
    attachmentMaxSizeMB: 50,
    userAvatar: store.userAvatar,
    userName: store.userName,
    language: store.language,
    defaultMinibarMode: store.defaultMinibarMode,
    theme: store.theme,
    customThemeColor: store.primaryColor,
    maskOpacity: store.maskOpacity,
    christmasMode: store.christmasMode,
    whiteboardStyle: store.whiteboardStyle,
    titleBarStyle: store.titleBarStyle,
    editorMode: store.editorMode,
  };
}

/** Lays stored settings over the values. Older versions stored some flags and numbers as texts. */
export function mergeStored(values: LocalValues, stored: SettingValues): LocalValues {
  const read = Object.entries(values)
    .filter(([key]) => Object.hasOwn(stored, key))
    .map(([key, present]) => [key, readLike(present, stored[key])]);
  return { ...values, ...Object.fromEntries(read) };
}

function readLike(present: unknown, stored: unknown): unknown {
  if (typeof present === 'boolean') return Boolean(stored) && stored !== 'false';
  if (typeof present === 'number') return Number.isFinite(Number(stored)) ? Number(stored) : present;
  return typeof stored === 'string' ? stored : present;
}
