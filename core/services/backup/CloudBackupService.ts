/*
 * Makes one portable archive per run, uploads it to each chosen WebDAV target in turn, and can
 * list and fetch the archives found there. A timer leads through `runDue` to `run` and `backUpTo`,
 * and a manual run enters at `run`. Outcomes are written into the stored target list, from which
 * the next check learns what is due and which failures to report. The busy flag keeps a second run
 * and changes to the list away while one is going on.
 */
import { randomBytes } from 'node:crypto';
import { readFile, writeFile } from 'node:fs/promises';
import path from 'node:path';
import { errorMessage } from '../../../common/errorMessage';
import type {
  CloudBackupDownload,
  CloudBackupFile,
  CloudBackupInput,
  CloudBackupOutcome,
  CloudBackupRun,
  CloudBackups,
} from '../../../common/types/files/backup';
import type { ResultEnvelope } from '../../../common/types/result';
import { getShell } from '../../shell';
import { getInstance as getDeviceIdManager } from '../../utils/DeviceIdManager';
import { getUserDataPath } from '../../utils/files/userDataPath';
import { formatFileTime } from '../../utils/time/fileTime';
import { growBeside } from '../exports/unfinishedFiles';
import { ArchiveReader, IncompleteArchive } from './ArchiveReader';
import type { BackupService } from './BackupService';
import { RemoteArchives } from './cloud/RemoteArchives';
import { buildTarget, describeTarget, isDue, isToReport, type StoredTarget } from './cloud/storedTarget';
import { TargetList } from './cloud/TargetList';
import { inTemporaryFolder } from './inTemporaryFolder';

/**
 * Also the answer for an id that is not in the list.
 */
const NO_ARCHIVE = '这个网盘里还没有备份';
const CHECK_INTERVAL_MS = 3_600_000;
/**
 * Lets the caller wrap an automatic run in something of its own; it has to call `work` and hand
 * back its result.
 */
type AsWork = (work: () => Promise<CloudBackupRun>) => Promise<CloudBackupRun>;

/**
 * Written to a target after a success. Clearing all three lets a later series of failures start
 * its own count and be reported again.
 */
const WORKING = { error: '', failingSince: 0, isReported: false } as const;

/** Sends whole archives to WebDAV servers, on demand or once a day. These servers take no part in the sync. */
export class CloudBackupService {
  private readonly targets = new TargetList(path.join(getUserDataPath(), 'cloud-backups.json'));
  /**
   * Held in memory only, so a restart during a backup does not leave the list locked.
   */
  private busy = false;

  constructor(
    private readonly backups: Pick<BackupService, 'writeArchive'>,
    private readonly now = Date.now,
  ) {}

  /** `report` tells the user of a target whose backups have failed for days. What is due runs within `asWork`. */
  start(report: (text: string) => void, asWork: AsWork = (work) => work()): void {
    // The report comes last, after `runDue` has stored errors and the start of a failure, and
    // whether or not the run threw.
    const check = () =>
      this.runDue(asWork)
        .catch((error) => console.error('[CloudBackup] 自动备份失败:', error))
        .finally(() => this.reportFailures(report));
    // `unref` keeps this timer from holding the process open. The first tick comes after a full
    // hour, hence the direct call below.
    setInterval(check, CHECK_INTERVAL_MS).unref();
    // Without a server too: the folder has to know its computer before it is copied to another.
    void getDeviceIdManager().settleDeviceId();
    void check();
  }

  getConfig(): ResultEnvelope<CloudBackups> {
    return { success: true, data: { busy: this.busy, targets: this.targets.all.map(describeTarget) } };
  }

  /**
   * The earlier target goes into `buildTarget` so that an input without a password can keep the
   * stored one. Bad input throws there, before the list is changed.
   */
  saveTarget(input: CloudBackupInput): ResultEnvelope<CloudBackups> {
    this.refuseWhileBusy('正在备份，请完成后再修改网盘');
    this.targets.append(buildTarget(input, this.targets.find(input.id)));
    return this.getConfig();
  }

  /** Its archives stay on the server. */
  removeTarget(id: string): ResultEnvelope<CloudBackups> {
    this.refuseWhileBusy('正在备份，请完成后再移除网盘');
    this.targets.remove(id);
    return this.getConfig();
  }

  /** One archive for all of them; without ids, for every target. */
  async run(ids?: readonly string[]): Promise<CloudBackupRun> {
    // No await stands between this check and setting the flag, so two calls can't both get
    // through. An empty choice throws before the flag is set and leaves nothing to undo.
    this.refuseWhileBusy('正在备份，请稍候');
    const chosen = this.targets.all.filter(({ id }) => !ids || ids.includes(id));
    if (chosen.length === 0) throw new Error('请先添加备份网盘');
    this.busy = true;
    try {
      // `RemoteArchives` reads computer and time back out of this name and prunes by its prefix,
      // so its shape must change in both places: `Zezar-<device
      // id>-2030-01-02T03-04-05-678Z-0a1b2c.zip`.
      const name = `${await getPrefix()}${formatFileTime(this.now())}-${randomBytes(3).toString('hex')}.zip`;
      // The bytes are read inside the callback, so the uploads don't depend on the temporary
      // folder. The whole archive stays in memory until the last target is done.
      const archive = await inTemporaryFolder('zezar-cloud-backup-', async (folder) =>
        readFile(await this.backups.writeArchive(path.join(folder, name), { portable: true })),
      );
      const data: CloudBackupOutcome[] = [];
      // `backUpTo` returns a failed upload as an outcome instead of throwing, so the targets after
      // it still get their turn.
      for (const target of chosen) data.push(await this.backUpTo(target, name, archive));
      if (data.every(({ success }) => success)) return { success: true, data };
      return { success: false, data, error: '部分网盘备份未完成，已保留其他网盘的成功备份' };
    } finally {
      this.busy = false;
    }
  }

  /** A target that fails stays due, and so is tried again at each check. */
  async runDue(asWork: AsWork = (work) => work()): Promise<void> {
    // During another run this returns quietly, where `run` would throw; the targets stay due for
    // the next check.
    const due = this.targets.all.filter((target) => isDue(target, this.now()));
    if (due.length === 0 || this.busy) return;
    try {
      // Throws only when the run fails as a whole, for instance because no archive could be
      // written. Then no target has its error yet, so the catch gives it to all that were due.
      await asWork(() => this.run(due.map(({ id }) => id)));
    } catch (cause) {
      // Nobody waits for this answer.
      for (const { id } of due) this.targets.update(id, { error: errorMessage(cause) });
      throw cause;
    } finally {
      // Covers both a run that threw and single targets that failed. The time is set only if none
      // is there: failures at 0 and 1 hours leave it at 0.
      for (const { id } of due) {
        const target = this.targets.find(id);
        if (target?.error && !target.failingSince) this.targets.update(id, { failingSince: this.now() });
      }
    }
  }

  /** Once, until a backup has succeeded. */
  private reportFailures(report: (text: string) => void): void {
    for (const target of this.targets.all.filter((one) => isToReport(one, this.now()))) {
      // Marked before the call, so a `report` that throws is not repeated at the next check.
      this.targets.update(target.id, { isReported: true });
      report(`“${target.name}”的自动备份已连续几天没有成功：${target.error}`);
    }
  }

  /** The newest of each computer: on a new one, those of the others are wanted. */
  async findLatest(id: string): Promise<readonly CloudBackupFile[]> {
    const own = await getDeviceIdManager().settleDeviceId();
    const latest = new Map<string, CloudBackupFile>();
    // The list comes newest first, so the first archive met for a computer is its latest. Only
    // names are read; a half-sent archive can appear here.
    for (const { computer, madeAt } of await this.openArchives(id).list()) {
      if (latest.has(computer)) continue;
      latest.set(computer, { computer, isThisComputer: computer === own, madeAt });
    }
    return [...latest.values()];
  }

  async downloadLatest(id: string, computer: string): Promise<CloudBackupDownload> {
    const remote = this.openArchives(id);
    // Filtering keeps the order, so `earlier` begins with the next older archive. Listing comes
    // before the dialog, so nobody picks a place for a backup that does not exist.
    const [newest, ...earlier] = (await remote.list()).filter((archive) => archive.computer === computer);
    if (!newest) throw new Error(NO_ARCHIVE);
    const { canceled, filePath } = await getShell().dialogs.showSaveDialog({
      title: '保存备份',
      defaultPath: newest.name,
      filters: [{ name: 'Zezar 备份', extensions: ['zip'] }],
    });
    if (canceled || !filePath) return { success: true, cancelled: true };

    let isOlder = false;
    await growBeside(filePath, async (temporary) => {
      const download = async ({ name }: typeof newest) => {
        await writeFile(temporary, await remote.download(name), { flush: true });
        // Opening the archive is the whole check; the callback has nothing to do. One that was cut
        // short throws `IncompleteArchive`.
        await ArchiveReader.use(temporary, async () => {});
      };
      // A computer that was switched off can have sent half of its last one.
      await download(newest).catch(async (cause: unknown) => {
        // Goes back one archive at most, and only for an incomplete one; a refused login or lost
        // connection is passed on. The second download overwrites the same temporary file.
        const [before] = earlier;
        if (!before || !(cause instanceof IncompleteArchive)) throw cause;
        isOlder = true;
        await download(before);
      });
    });
    return { success: true, data: { filePath, isOlder } };
  }

  private openArchives(id: string): RemoteArchives {
    const target = this.targets.find(id);
    if (!target) throw new Error(NO_ARCHIVE);
    return new RemoteArchives(target);
  }

  private async backUpTo(
    target: StoredTarget,
    name: string,
    archive: Uint8Array,
  ): Promise<CloudBackupOutcome> {
    const { id } = target;
    let remote: RemoteArchives;
    try {
      // Inside the try because the constructor throws on an unreadable password, which should fail
      // this target and not the whole run.
      remote = new RemoteArchives(target);
      await remote.upload(name, archive);
    } catch (cause) {
      const error = errorMessage(cause);
      console.error(`[CloudBackup] 备份到“${target.name}”失败:`, error);
      this.targets.update(id, { error });
      return { id, success: false, error };
    }
    const lastSuccess = this.now();
    // The archive has arrived by now, so trouble with old ones becomes a warning and the backup
    // still counts.
    const warning = await remote.prune(await getPrefix(), name).then(
      () => '',
      (error: unknown) => `备份已完成，旧备份轮换暂未完成：${errorMessage(error)}`,
    );
    this.targets.update(id, { ...WORKING, lastSuccess, lastFile: name, warning });
    return { id, success: true };
  }

  private refuseWhileBusy(message: string): void {
    if (this.busy) throw new Error(message);
  }
}

/** Several devices may share a folder: each knows its own archives by this. */
async function getPrefix(): Promise<string> {
  // The closing hyphen matters for `prune`: without it, device `12` would also match the archives
  // of device `123`.
  return `Zezar-${await getDeviceIdManager().settleDeviceId()}-`;
}
