import { ask, request } from '../bridgeMembers';
import type {
  CloudBackupDownload,
  CloudBackupFile,
  CloudBackupInput,
  CloudBackupRun,
  CloudBackups,
  LocalBackup,
  RestoredBackup,
  RestoreReport,
} from '../types/files/backup';
import type { ResultEnvelope } from '../types/result';

export const backupMembers = {
  cloudConfig: ask('cloud-backup:config')<() => ResultEnvelope<CloudBackups>>(),
  saveCloud: request('cloud-backup:save')<(target: CloudBackupInput) => ResultEnvelope<CloudBackups>>(),
  removeCloud: request('cloud-backup:remove')<(id: string) => ResultEnvelope<CloudBackups>>(),
  /** Without ids, every target gets a backup. */
  runCloud: request('cloud-backup:run')<(ids?: readonly string[]) => CloudBackupRun>(),
  /** Of every computer that backs up to the same folder, the newest first. */
  findCloud: ask('cloud-backup:find')<(id: string) => ResultEnvelope<readonly CloudBackupFile[]>>(),
  downloadCloud: request('cloud-backup:download')<(id: string, computer: string) => CloudBackupDownload>(),
  create: request('backup:create')<() => ResultEnvelope<LocalBackup>>(),
  restore: request('backup:restore')<() => ResultEnvelope<RestoredBackup>>(),
  /** How it went, for after the restart; null once that has been read. */
  getRestoreReport: ask('backup:get-restore-report')<() => RestoreReport | null>(),
  forgetRestoreReport: request('backup:forget-restore-report')<() => void>(),
} as const;
