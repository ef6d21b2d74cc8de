import { isDeepStrictEqual } from 'node:util';
import type { AgreedCopy } from '../AgreedCopy';
import { isTimestamped, validateSettings } from '../payloadValidation';
import type { SettingsPayload, SettingsWithTimestamps, TimestampedSettings } from '../records';
import { publishShared, readShared } from '../sharedFiles';
import { isTable } from '../storage/joinSetting';
import { calculateSettingsHash } from '../utils/hash';
import { downloadWallpaper, uploadWallpaper } from './assets/wallpaper';
import type { Pass } from './Pass';
import type { Findings } from './planning/computeSyncTasks';
import type { SyncTask } from './planning/tasks';

export async function uploadSettings(pass: Pass, task: SyncTask, findings: Findings): Promise<void> {
  const { remoteEntry, cachedEntry, localEntry } = task;
  const { formerlyShared, isTimestamped: hasRemoteTimes } = findings.remoteSettings;
  // The file is replaced whole, so what others have changed in it comes in first.
  // Beside a restored backup nobody knows what both had, and it lacks what was added since.
  const isKnown = remoteEntry?.h === cachedEntry?.h && readAgreed(pass.agreedSettings);
  if (hasRemoteTimes && !isKnown) await downloadSettings(pass, task);
  const own = pass.storage.getAllSettingsWithTimestamps();
  const values = { ...own.values, ...formerlyShared.values };
  const timestamps = { ...own.timestamps, ...formerlyShared.timestamps };

  // Before the setting that names it: whoever reads that fetches the wallpaper once.
  await uploadWallpaper(pass, values);
  const hasTimes = hasRemoteTimes || Object.values(timestamps).some((time) => time > 0);
  await publishShared(pass, task.remotePath, hasTimes ? { __schema: 'kv-ts', values, timestamps } : values);
  if (localEntry) task.localEntry = { ...localEntry, h: calculateSettingsHash(values) };
  task.uploadedSettings = { values, timestamps };
}

export async function downloadSettings(pass: Pass, { remotePath }: SyncTask): Promise<void> {
  const remote = validateSettings(await readShared(pass, remotePath));
  const before = pass.storage.getAllSettings();
  applyRemoteSettings(pass, remote, '[Download]');
  await downloadWallpaper(pass, before);
}

export function applyRemoteSettings(pass: Pass, remote: SettingsPayload, tag: string): void {
  const { storage, log, events } = pass;
  if (isTimestamped(remote)) {
    const agreed = readAgreed(pass.agreedSettings);
    const { updated, skipped } = storage.mergeSettingsByKey(remote.values, remote.timestamps, agreed);
    storage.breakSettingTies(remote);
    // At once: were the pass to break off, what others have changed would count as changed here.
    keepAgreedSettings(pass, remote);
    log.info(`${tag} settings 逐 key 合并: 更新=${updated}, 跳过=${skipped}`);
  } else {
    storage.updateSettings(remote);
    log.info(`${tag} settings 旧格式整体写入（下次上传将转为新格式）`);
  }
  events.emit('localDataChanged', { kind: 'settings' });
}

/** For settings that were taken in, or sent and published. */
export function keepAgreedSettings(
  { agreedSettings }: Pass,
  { values, timestamps }: SettingsWithTimestamps,
): void {
  const tables = Object.entries(values).filter(([key, value]) => isTable(key, value));
  const agreed: TimestampedSettings = {
    __schema: 'kv-ts',
    values: Object.fromEntries(tables),
    timestamps: Object.fromEntries(tables.map(([key]) => [key, timestamps[key] ?? 0])),
  };
  // Shapes can take megabytes, and mostly another setting has changed.
  if (!isDeepStrictEqual(agreed, readAgreed(agreedSettings))) agreedSettings.write(agreed);
}

function readAgreed(copy: AgreedCopy): TimestampedSettings | undefined {
  const settings = validateSettings(copy.read() ?? {});
  return isTimestamped(settings) ? settings : undefined;
}
