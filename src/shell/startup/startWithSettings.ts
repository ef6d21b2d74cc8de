/*
 * Runs the start steps that need the stored settings, one after another: settings and language,
 * the ready flag, then the version and the offer of an update. The messages about a restore and
 * the database run beside these steps, because they wait for the user. applySettings can also be
 * called alone when the settings have been replaced.
 */
import { findBridge, requireBridge } from '../../api/bridge';
import { setLanguage } from '../../i18n/translate';
import { usePrefsStore } from '../../store/usePrefsStore';
import { useStore } from '../../store/useStore';
import { notifyWithAction } from '../../ui/notify/notify';
import { useWindowStore } from '../layout/useWindowStore';
import { tellOfDatabase } from './tellOfDatabase';
import { tellOfRestore } from './tellOfRestore';

export async function startWithSettings(): Promise<void> {
  await applySettings();
  // Set only once settings and language are in place. If applySettings rejects, the flag stays
  // unset and no later step runs.
  useWindowStore.setState({ isReady: true });
  // Not awaited, or an unread dialog would hold up the version and the update check. The chain
  // keeps the two dialogs from lying over each other.
  tellOfRestore()
    .then(tellOfDatabase)
    .catch((error) => console.warn('[App] 读取数据库的情况失败:', error));
  // Comes before offerUpdate, which reads the distribution stored here. Errors are caught inside,
  // so the update check follows either way.
  await learnVersion();
  offerUpdate().catch((error) => console.warn('[App] 检查更新失败:', error));
}

/** Takes over the stored settings, also after they have come from another computer. */
export async function applySettings(): Promise<void> {
  await useStore.getState().initializeSettings();
  setLanguage(useStore.getState().language);
}

async function learnVersion(): Promise<void> {
  const { setAppVersion, setAppDistribution } = useStore.getState();
  try {
    const { system } = requireBridge();
    const version = await system.getVersion();
    if (version) setAppVersion(version);
    const distribution = await system.getDistribution();
    if (distribution) setAppDistribution(distribution);
  } catch (error) {
    console.warn('[App] 获取应用版本失败:', error);
  }
}

/** Says nothing unless there is a newer version. The store updates its own copies. */
async function offerUpdate(): Promise<void> {
  const { appDistribution, checkForUpdates } = useStore.getState();
  if (appDistribution === 'microsoft-store' || !usePrefsStore.getState().autoCheckUpdates) return;
  const answer = await checkForUpdates({ silent: true });
  if (!answer?.success || !answer.data.hasUpdate) return;

  const { latestVersion, downloadUrl } = answer.data;
  const download = () => {
    // Read at the click, so the fallback is the address the store holds by then.
    const address = downloadUrl || useStore.getState().appUpdateInfo.downloadUrl;
    void findBridge()?.system?.openExternal(address);
  };
  notifyWithAction(`Zezar ${latestVersion} 已发布`, { label: '前往下载', onClick: download }, 'info');
}
