import type { Answering } from './answering';

/** What pages need of the backups. */
export interface BackupServices {
  backupService?: BackupContract;
  cloudBackupService?: CloudBackupContract;
}

export interface BackupContract {
  createBackup: Answering<'backup:create'>;
  restoreBackup: Answering<'backup:restore'>;
}

/** Throws while a backup runs, and what is wrong with the input. */
export interface CloudBackupContract {
  /** Begins the daily backups. */
  start(): void;
  getConfig: Answering<'cloud-backup:config'>;
  saveTarget: Answering<'cloud-backup:save'>;
  removeTarget: Answering<'cloud-backup:remove'>;
  run: Answering<'cloud-backup:run'>;
  downloadLatest: Answering<'cloud-backup:download'>;
}
