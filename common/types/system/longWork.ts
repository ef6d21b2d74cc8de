/** Work during which the user may go on elsewhere, leave the view or quit. */
export const LONG_WORK = [
  'backup',
  'restore',
  'cloudBackup',
  'backupDownload',
  'vaultImport',
  'vaultExport',
  'dataImport',
  'fileImport',
  'export',
  'clip',
  'speechModel',
  'memoryModel',
  'mcpInstall',
  'imageCleanup',
] as const;

export type LongWorkKind = (typeof LONG_WORK)[number];

export interface LongWorkState {
  readonly running: readonly LongWorkKind[];
  /** The program quits as soon as nothing runs any more, and the user can still decide otherwise. */
  readonly isHoldingQuit: boolean;
}

/** How it went, for the user. */
export interface LongWorkEnding {
  readonly severity: 'success' | 'warning' | 'error';
  readonly message: string;
}
