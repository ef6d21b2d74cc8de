import { requireBridge } from '../../api/bridge';
import { setLanguage, translate } from '../../i18n/translate';
import type { SettingsCopy } from '../../store/main/settingsCopy';
import { useStore } from '../../store/useStore';
import type { LocalValues } from './localValues';

interface SaveHooks<Value> {
  /** Runs before the write, and again with the stored value when that fails. */
  readonly beforeSave?: (value: Value) => unknown;
  /** Takes the place of the plain write. */
  readonly customSave?: (value: Value) => Promise<void>;
  /** Is given the new value after the write, and the stored one when that fails. */
  readonly syncGlobalState?: (value: Value) => void;
}

const actions = useStore.getState();

/** What saving a setting does besides writing it. The store must hear of each that it holds. */
export const SETTING_SAVE_HOOKS: { readonly [Key in keyof LocalValues]?: SaveHooks<LocalValues[Key]> } = {
  language: { beforeSave: setLanguage, syncGlobalState: actions.setLanguage },
  autoLaunch: { customSave: saveAutoLaunch },
  defaultMinibarMode: { syncGlobalState: actions.setDefaultMinibarMode },
  maskOpacity: { syncGlobalState: actions.setMaskOpacity },
  christmasMode: { syncGlobalState: actions.setChristmasMode },
  whiteboardStyle: { syncGlobalState: actions.setWhiteboardStyle },
  theme: { syncGlobalState: actions.setTheme },
  customThemeColor: { syncGlobalState: actions.setPrimaryColor },
  titleBarStyle: { syncGlobalState: actions.setTitleBarStyle },
  editorMode: { syncGlobalState: actions.setEditorMode },
  userName: { syncGlobalState: actions.setUserName },
  userAvatar: { syncGlobalState: actions.setUserAvatar },
} satisfies Partial<Record<keyof LocalValues, unknown>> &
  Record<keyof LocalValues & keyof SettingsCopy, unknown>;

async function saveAutoLaunch(isOn: boolean): Promise<void> {
  const answer = await requireBridge().settings.setAutoLaunch(isOn);
  if (!answer.success) throw new Error(translate('settings.autoLaunchFailed') + answer.error);
}
