/*
 * Turns the server's index and this device's data into the tasks of one pass. `checkRemote` has to
 * run first: it refuses a malformed index and looks into the server's settings file. `scanAndDiff`
 * takes its result, settles a pending commit, builds the local index from a snapshot and has the
 * tasks computed. A last check may take bulk deletions out of them.
 */
import { errorMessage } from '../../../../../common/errorMessage';
import { fieldsOf, isRecord } from '../../../../../common/isRecord';
import type { SyncManifest } from '../../../../../common/types/sync/sync';
import type { SettingsWithTimestamps } from '../../records';
import { isFormerlyShared, isSyncableSetting } from '../../storage/syncableSettings';
import { generateManifest, type LocalSnapshot, readSnapshot } from '../manifest/localManifest';
import { entryOf, isValidManifest, SETTINGS_ID } from '../manifest/manifest';
import { settlePendingCommit } from '../manifest/pendingCommit';
import { isOn, type Pass } from '../Pass';
import { getRemotePath } from '../remoteFolder';
import { computeSyncTasks, type Findings } from './computeSyncTasks';
import type { SyncTask } from './tasks';

export interface Scan extends Findings {
  readonly tasks: readonly SyncTask[];
  /** Deletions that `preventDisaster` held back. */
  readonly blocked: number;
}

type Fields = Readonly<Record<string, unknown>>;

/** What the server says of its texts. */
export type Remote = Pick<Findings, 'remoteManifest' | 'remoteSettings'>;

/** Takes the server's index as it was read. */
export async function checkRemote(pass: Pass, index: unknown): Promise<Remote> {
  // Entries lost from a damaged index would look like notes that the server never had, and those
  // are planned as uploads.
  if (!isValidManifest(index, pass.now())) {
    throw new Error(
      '远端 manifest.json 格式异常或损坏，已阻止本次同步以保护数据。请检查云端 manifest 文件，或联系支持。',
    );
  }
  return { remoteManifest: index, remoteSettings: await probeSettings(pass, index) };
}

/** Compares the server's index with this device's data and with what both last agreed on. */
export async function scanAndDiff(
  pass: Pass,
  { remoteManifest: index, remoteSettings }: Remote,
): Promise<Scan> {
  pass.log.info('[Scan] 开始扫描...');
  // Everything below works with the two indexes that this returns, no longer with `index` as it
  // was read.
  const { remoteManifest, cachedManifest } = await settlePendingCommit(pass, index);
  const snapshot = withFormerlyShared(await readSnapshot(pass), remoteSettings);
  const localManifest = await generateManifest(pass, snapshot, cachedManifest, remoteManifest);
  const findings = { remoteManifest, localManifest, cachedManifest, snapshot, remoteSettings };
  return { ...findings, ...preventDisaster(pass, findings, await computeSyncTasks(pass, findings)) };
}

async function probeSettings(pass: Pass, remote: SyncManifest): Promise<Findings['remoteSettings']> {
  // The answer when settings are switched off, have no entry, can't be downloaded or aren't a
  // record. A failed download is only logged, so the scan goes on.
  const unknown = { isTimestamped: false, hasDeviceLocal: false, formerlyShared: pickFormerlyShared({}, {}) };
  if (!isOn(pass, 'settings') || !entryOf(remote, SETTINGS_ID)) return unknown;
  const settings = await pass.client
    .downloadJson(getRemotePath(pass, SETTINGS_ID))
    .catch((error: unknown) => {
      pass.log.info(`[Scan] 读取远端 settings 失败: ${errorMessage(error)}`);
    });
  if (!isRecord(settings)) return unknown;

  const isTimestamped = settings.__schema === 'kv-ts';
  const values = isTimestamped ? settings.values : settings;
  // A single key that may not be synced is enough.
  const hasDeviceLocal =
    isRecord(values) && Object.entries(values).some(([key, value]) => !isSyncableSetting(key, value));
  pass.log.info(`[Scan] 远端 settings 协议: ${isTimestamped ? 'kv-ts (v3.1)' : 'plain (v3.0)'}`);
  if (hasDeviceLocal) pass.log.info('[Scan] 发现旧版同步遗留的设备机密设置，本轮将上传净化后的 settings');
  const formerlyShared = pickFormerlyShared(fieldsOf(values), fieldsOf(settings.timestamps));
  return { isTimestamped, hasDeviceLocal, formerlyShared };
}

function pickFormerlyShared(values: Fields, times: Fields): SettingsWithTimestamps {
  // All of them are texts.
  const kept = Object.entries(values).flatMap(([key, value]) =>
    isFormerlyShared(key) && typeof value === 'string' ? [[key, value] as const] : [],
  );
  // A time that is missing or no number becomes 0: `Number(undefined)` is NaN, and `NaN || 0` is
  // 0.
  return {
    values: Object.fromEntries(kept),
    timestamps: Object.fromEntries(kept.map(([key]) => [key, Number(times[key]) || 0])),
  };
}

function withFormerlyShared(
  snapshot: LocalSnapshot,
  { formerlyShared }: Findings['remoteSettings'],
): LocalSnapshot {
  // The server's values win here, together with their times. `uploadSettings` lays them over its
  // own in the same way before it calculates the hash, so both have to change together.
  return {
    ...snapshot,
    localSettings: { ...snapshot.localSettings, ...formerlyShared.values },
    localSettingsTimestamps: { ...snapshot.localSettingsTimestamps, ...formerlyShared.timestamps },
  };
}

/** A device that has lost all its notes doesn't take those of the others with it. */
function preventDisaster(
  pass: Pass,
  { snapshot, remoteManifest }: Findings,
  tasks: readonly SyncTask[],
): Pick<Scan, 'tasks' | 'blocked'> {
  const all = { tasks, blocked: 0 };
  // One note outside the trash is enough to let all tasks through. A device with no notes, or only
  // deleted ones, goes on to the counts.
  if ([...snapshot.localNotes.values()].some((note) => !note.is_deleted)) return all;
  const entries = Object.values(remoteManifest.files);
  const cloudActive = entries.filter(({ d, ext }) => d === 0 && (ext === '.md' || ext === '.wb')).length;
  const harmless = tasks.filter(({ operation }) => operation !== 'upload-delete');
  const blocked = tasks.length - harmless.length;
  // Deletions are held back only from 10 live notes on the server and 5 planned deletions on. With
  // 12 and 5 they are; with 40 and 4, or 9 and 9, everything runs.
  if (cloudActive < 10 || blocked < 5) return all;

  pass.log.info(
    `[Scan] ⚠️ 灾难防御触发：本地 0 个笔记，云端 ${cloudActive} 个，本应批量删除 ${blocked} 个云端文件，已阻止`,
  );
  pass.events.emit('disasterPreventionTriggered', { type: 'local-empty-cloud-full', blocked, cloudActive });
  // The other tasks still run, so downloads can bring the notes back.
  return { tasks: harmless, blocked };
}
