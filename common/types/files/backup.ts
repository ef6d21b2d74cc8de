export interface LocalBackup {
  readonly filePath: string;
  /** Bytes. */
  readonly size: number;
}

/** What sends the user's words away, or could. */
export type SwitchedOffService =
  'assistant' | 'webSearch' | 'speech' | 'caldav' | 'googleCalendar' | 'proxy' | 'widgets';

export interface SwitchedOff {
  readonly name: SwitchedOffService;
  /** Where it would send them, if the backup names a server. */
  readonly address?: string;
}

/** The program restarts shortly after this answer. */
export interface RestoredBackup {
  /** For the user: what was restored, with the number of files. */
  readonly restoredItems: readonly string[];
  /** Where the former database was kept. */
  readonly safetyCopy: string;
  /** It would send to where this computer has never sent anything, and waits for the user. */
  readonly switchedOff: readonly SwitchedOff[];
}

/** One that fails over some files tells what it has restored all the same. */
export type RestoreReport =
  | { readonly success: true; readonly data: RestoredBackup }
  | { readonly success: false; readonly error: string; readonly data?: RestoredBackup };

/** A WebDAV server that receives whole backups. Its password never leaves the core. */
export interface CloudBackupTarget {
  readonly id: string;
  readonly name: string;
  readonly baseUrl: string;
  /** "/<folder>/…/". */
  readonly rootPath: string;
  readonly username: string;
  readonly hasPassword: boolean;
  /** Once a day. */
  readonly auto: boolean;
  /** Milliseconds since the epoch; absent before the first success. */
  readonly lastSuccess?: number;
  readonly lastFile?: string;
  /** Of the last run; "" when it went well. */
  readonly error?: string;
  /** The backup arrived, but older ones could not be removed. */
  readonly warning?: string;
}

export interface CloudBackupInput {
  /** Without it, the target is new. */
  readonly id?: string;
  readonly name?: string;
  readonly baseUrl: string;
  readonly rootPath?: string;
  readonly username: string;
  /** Left out, the stored one stays. */
  readonly password?: string;
  readonly auto?: boolean;
}

export interface CloudBackups {
  /** A backup is under way. */
  readonly busy: boolean;
  readonly targets: readonly CloudBackupTarget[];
}

export interface CloudBackupOutcome {
  readonly id: string;
  readonly success: boolean;
  readonly error?: string;
}

/** A run that fails in part still tells how each target fared. */
export type CloudBackupRun =
  | { readonly success: true; readonly data: readonly CloudBackupOutcome[] }
  | { readonly success: false; readonly error: string; readonly data?: readonly CloudBackupOutcome[] };

/** The newest archive of one computer. */
export interface CloudBackupFile {
  /** Its id, by which the archives of several are told apart. */
  readonly computer: string;
  readonly isThisComputer: boolean;
  /** Milliseconds since the epoch. */
  readonly madeAt: number;
}

export type CloudBackupDownload =
  | {
      readonly success: true;
      /** The newest archive can be incomplete. Then it is the one before. */
      readonly data: { readonly filePath: string; readonly isOlder: boolean };
      readonly cancelled?: undefined;
    }
  | { readonly success: true; readonly cancelled: true; readonly data?: undefined }
  | { readonly success: false; readonly error: string };
