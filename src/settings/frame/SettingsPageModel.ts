import { createStore } from 'zustand';
import { errorMessage } from '../../../common/errorMessage';
import type { SystemAbilities } from '../../../common/types/system/window';
import { findBridge } from '../../api/bridge';
import { translate } from '../../i18n/translate';
import { onSynced } from '../../store/onSynced';
import { saveUntilStored } from '../../store/saving/saveUntilStored';
import { type Prefs, usePrefsStore } from '../../store/usePrefsStore';
import type { Severity } from '../../ui/notify/notify';
import type { SnackbarState, ToastActions } from '../../ui/notify/useSnackbar';
import { initialValues, type LocalValues, mergeStored } from './localValues';
import { SETTING_SAVE_HOOKS } from './saveHooks';

/** One that `stays` is there until the user closes it, or the next one comes. */
export type ShowSnackbar = (message: string, severity?: Severity, stays?: boolean) => void;

interface PageState {
  readonly values: LocalValues;
  readonly isLoaded: boolean;
  readonly platform: string;
  readonly abilities: SystemAbilities;
  /** `count` tells two notices with the same text apart. */
  readonly notice: SnackbarState & { readonly count: number; readonly stays: boolean };
}

/** The assistant sends it when it has changed settings. */
const UPDATED_EVENT = 'zezar:settings-updated';

/** Until the core has told: what most desktops can, so that no row flickers there. */
const LIKELY_ABILITIES: SystemAbilities = {
  frameless: true,
  opacity: true,
  clickThrough: true,
  contentProtection: false,
};

/** One visit of the settings: its copy of the database's values, the one way to save them, and its notice. */
export class SettingsPageModel {
  /** What the database holds, as far as is known. A control returns to this when its save fails. */
  private stored = initialValues();

  readonly state = createStore<PageState>()(() => ({
    values: this.stored,
    isLoaded: false,
    platform: 'unknown',
    abilities: LIKELY_ABILITIES,
    notice: { open: false, message: '', severity: 'info', count: 0, stays: false },
  }));

  private isLeft = false;

  constructor(private readonly showError: ToastActions['showError']) {}

  /** Loads, and follows what others change. Answers how to stop. */
  start(): () => void {
    this.isLeft = false;
    void this.loadSettings();
    this.learnSystem().catch((error) => console.warn('[Settings] 获取系统信息失败:', error));
    window.addEventListener(UPDATED_EVENT, this.loadSettings);
    const stopListening = findBridge()?.settings?.onSettingChanged(({ key, value }) => {
      this.stored = mergeStored(this.stored, { [key]: value });
    });
    const stopFollowing = onSynced(this.loadSettings);
    return () => {
      this.isLeft = true;
      window.removeEventListener(UPDATED_EVENT, this.loadSettings);
      stopListening?.();
      stopFollowing();
    };
  }

  readonly loadSettings = async (): Promise<void> => {
    try {
      const answer = await findBridge()?.settings?.getAll();
      if (!answer?.success || !answer.data) return;
      this.stored = mergeStored(this.stored, answer.data);
      this.state.setState({ values: mergeStored(this.state.getState().values, answer.data), isLoaded: true });
    } catch (error) {
      console.error('Failed to load settings:', error);
      this.showError(undefined, '加载设置失败');
    }
  };

  /** Changes what a control shows without saving it: a text while it is typed. */
  readonly setLocalValue = <Key extends keyof LocalValues>(key: Key, value: LocalValues[Key]): void => {
    this.state.setState(({ values }) => ({ values: { ...values, [key]: value } }));
  };

  /** Answers whether it was saved, and never fails: the user has been told either way. */
  readonly saveSetting = async <Key extends keyof LocalValues>(
    key: Key,
    value: LocalValues[Key],
  ): Promise<boolean> => {
    const hooks = SETTING_SAVE_HOOKS[key];
    const write = async () => {
      await (hooks?.customSave ? hooks.customSave(value) : writeSetting(key, value));
      this.stored = { ...this.stored, [key]: value };
      hooks?.syncGlobalState?.(value);
    };
    this.setLocalValue(key, value);
    try {
      hooks?.beforeSave?.(value);
      await write();
      this.showSnackbar(translate('settings.settingsSaved'), 'success');
      return true;
    } catch (error) {
      console.error('Failed to save setting:', error);
      // Nobody could choose it again, or would see that it is as before.
      if (this.isLeft) {
        await saveUntilStored(write);
        return false;
      }
      const stored = this.stored[key];
      this.setLocalValue(key, stored);
      hooks?.beforeSave?.(stored);
      hooks?.syncGlobalState?.(stored);
      this.showError(undefined, '保存设置失败');
      this.showSnackbar(errorMessage(error) || translate('settings.saveSettingsFailed'), 'error');
      return false;
    }
  };

  /** For what stays on this computer and never reaches the database. */
  readonly savePref = <Name extends keyof Prefs>(name: Name, value: Prefs[Name]): void => {
    usePrefsStore.getState().setPref(name, value);
    this.showSnackbar(translate('settings.settingsSaved'), 'success');
  };

  readonly showSnackbar: ShowSnackbar = (message, severity = 'info', stays = false) => {
    this.state.setState(({ notice }) => ({
      notice: { open: true, message, severity, count: notice.count + 1, stays },
    }));
  };

  readonly closeSnackbar = (): void => {
    this.state.setState(({ notice }) => ({ notice: { ...notice, open: false } }));
  };

  private async learnSystem(): Promise<void> {
    const system = findBridge()?.system;
    if (!system) return;
    const [platform, abilities] = await Promise.all([system.getPlatform(), system.getAbilities()]);
    this.state.setState({ platform: platform || 'unknown', abilities });
  }
}

async function writeSetting(key: string, value: LocalValues[keyof LocalValues]): Promise<void> {
  const answer = await findBridge()?.settings?.set(key, value);
  if (answer?.success === false) throw new Error(answer.error || '保存设置失败');
}
