/*
 * Holds the version and distribution of the running program in the main store, and asks the core
 * whether a newer one exists. A check marks the state as checking, then replaces it with either
 * the core's findings or the unchecked state plus an error. The outcome is also returned, so a
 * caller of a silent check still learns of a failure that the state leaves out.
 */
import { errorMessage } from '../../../common/errorMessage';
import { PROJECT } from '../../../common/projectAddresses';
import type { Failure } from '../../../common/types/result';
import type { AppUpdateCheck, Distribution } from '../../../common/types/system/appUpdate';
import { findBridge } from '../../api/bridge';
import type { Slice } from './slice';

export interface AppUpdateInfo {
  readonly checking: boolean;
  /** The last check succeeded. */
  readonly checked: boolean;
  readonly latestVersion: string;
  readonly downloadUrl: string;
  readonly hasUpdate: boolean;
  /** Known after a check that succeeded. */
  readonly managedByStore?: boolean;
  readonly error: string;
}

/** The running program, and whether there is a newer one. */
export interface AppUpdates {
  readonly appVersion: string;
  readonly appDistribution: Distribution;
  readonly appUpdateInfo: AppUpdateInfo;

  setAppVersion(version: string): void;
  setAppDistribution(distribution: string): void;
  /** A silent check shows no error. Null when the core can't check. */
  checkForUpdates(options?: { readonly silent?: boolean }): Promise<AppUpdateCheck | Failure | null>;
}

/**
 * Also the state after a failed check, so a version found earlier doesn't outlive the failure. The
 * download link leads to the releases page until a check names a better one.
 */
const UNCHECKED: AppUpdateInfo = {
  checking: false,
  checked: false,
  latestVersion: '',
  downloadUrl: PROJECT.releases,
  hasUpdate: false,
  error: '',
};

export const createAppUpdates: Slice<AppUpdates> = (set, get) => ({
  appVersion: '',
  appDistribution: 'direct',
  appUpdateInfo: UNCHECKED,

  setAppVersion: (version) => set({ appVersion: String(version ?? '') }),
  // Any name but the store's counts as a direct download.
  setAppDistribution: (distribution) =>
    set({ appDistribution: distribution === 'microsoft-store' ? distribution : 'direct' }),

  checkForUpdates: async ({ silent = false } = {}) => {
    const check = findBridge()?.system?.checkForUpdates;
    if (!check) return null;
    const info = get().appUpdateInfo;
    // Earlier findings stay visible while the check runs. A silent check clears an old error at
    // once; otherwise it stands until the answer.
    set({ appUpdateInfo: { ...info, checking: true, error: silent ? '' : info.error } });
    try {
      const answer = await check();
      // Success without a version is a failure too: { success: true, data: { latestVersion: '' } }
      // goes to the catch below, like a call that rejects.
      if (!answer.success || !answer.data?.latestVersion) {
        throw new Error(answer.error || '未获取到最新版本号');
      }
      const { currentVersion, latestVersion, downloadUrl, hasUpdate, managedByStore } = answer.data;
      // The version is read from the store after the wait, so one set meanwhile is kept when the
      // core names none.
      set({
        appVersion: currentVersion ? String(currentVersion) : get().appVersion,
        appUpdateInfo: {
          checking: false,
          checked: true,
          latestVersion,
          downloadUrl: downloadUrl || PROJECT.releases,
          hasUpdate: Boolean(hasUpdate),
          managedByStore: Boolean(managedByStore),
          error: '',
        },
      });
      // The core's answer as it came: an empty downloadUrl is filled in for the state but not
      // here.
      return answer;
    } catch (cause) {
      const error = describeFailure(cause);
      set({ appUpdateInfo: { ...UNCHECKED, error: silent ? '' : error } });
      return { success: false, error };
    }
  },
});

function describeFailure(error: unknown): string {
  const message = errorMessage(error);
  // The program was updated under a core that still runs.
  if (message.includes("No handler registered for 'system:check-for-updates'")) {
    return '更新检查模块已更新，请重启应用后再试';
  }
  return message || '检查更新失败';
}
