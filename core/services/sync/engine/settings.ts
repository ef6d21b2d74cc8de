import { isTimestamped, validateSettings } from '../payloadValidation';
import type { SettingsPayload } from '../records';
import { publishShared, readShared } from '../sharedFiles';
import { downloadWallpaper, uploadWallpaper } from './assets/wallpaper';
import type { Pass } from './Pass';
import type { Findings } from './planning/computeSyncTasks';
import type { SyncTask } from './planning/tasks';

export async function uploadSettings(
  pass: Pass,
  { remotePath }: SyncTask,
  findings: Findings,
): Promise<void> {
  const { localSettings: values, localSettingsTimestamps: timestamps } = findings.snapshot;
  const hasTimes =
    findings.remoteSettings.isTimestamped || Object.values(timestamps).some((time) => time > 0);
  await publishShared(pass, remotePath, hasTimes ? { __schema: 'kv-ts', values, timestamps } : values);
  await uploadWallpaper(pass, values);
}

export async function downloadSettings(pass: Pass, { remotePath }: SyncTask): Promise<void> {
  applyRemoteSettings(pass, validateSettings(await readShared(pass, remotePath)), '[Download]');
  await downloadWallpaper(pass, pass.storage.getAllSettings());
}

export function applyRemoteSettings(
  { storage, log, events }: Pass,
  remote: SettingsPayload,
  tag: string,
): void {
  if (isTimestamped(remote)) {
    const { updated, skipped } = storage.mergeSettingsByKey(remote.values, remote.timestamps);
    storage.breakSettingTies(remote);
    log.info(`${tag} settings 逐 key 合并: 更新=${updated}, 跳过=${skipped}`);
  } else {
    storage.updateSettings(remote);
    log.info(`${tag} settings 旧格式整体写入（下次上传将转为新格式）`);
  }
  events.emit('localDataChanged', { kind: 'settings' });
}
