/** The kinds of data that can be synchronised, each on its own. */
export const syncCategories = ['notes', 'images', 'attachments', 'settings', 'todos', 'widgets'] as const;
export type SyncCategory = (typeof syncCategories)[number];

/** The core's answer to a change of these while a pass runs. */
export const CATEGORIES_ARE_IN_USE = '请等待当前同步完成后再修改同步类别';

/** The folder on the server, until the user names another. */
export const DEFAULT_SYNC_ROOT = '/Zezar/';

/** An account on a WebDAV server. What is left out stays as it is; what is given counts, even when it is empty. */
export interface SyncConnectionInput {
  readonly username?: string;
  readonly password?: string;
  readonly baseUrl?: string;
  /** The folder on the server. */
  readonly rootPath?: string;
}

/** "refused" is for an account that may not write, or not everywhere. */
export type SyncErrorCategory = 'auth' | 'refused' | 'quota' | 'network' | 'server' | 'unknown';

/** Times are milliseconds since the epoch, 0 when there is none. */
export interface SyncServiceStatus {
  readonly serviceName: string;
  readonly displayName: string;
  readonly accountConfigured: boolean;
  readonly enabled: boolean;
  readonly syncing: boolean;
  readonly status: 'disabled' | 'idle' | 'syncing' | 'success' | 'error';
  readonly lastError: string | null;
  readonly lastErrorCategory: SyncErrorCategory | null;
  readonly lastSyncTime: number;
  /** In milliseconds. */
  readonly lastSyncDuration: number;
  readonly nextAutoSyncTime: number;
  /** A server that counts requests lets none through until then. */
  readonly waitingUntil: number;
  readonly config: SyncConfigStatus;
}

/** The saved connection without its password. */
export interface SyncConfigStatus {
  readonly autoSync: boolean;
  /** In minutes, possibly with a fraction. */
  readonly autoSyncInterval: number;
  readonly autoSyncIntervalMs: number;
  readonly baseUrl: string;
  readonly rootPath: string;
  readonly username: string;
  readonly hasSavedPassword: boolean;
  readonly syncCategories: readonly SyncCategory[];
  /** False: the password is forgotten when the program quits. */
  readonly canEncryptCredentials: boolean;
}

/** What one synchronisation did. */
export interface SyncResult {
  /** There were no errors. */
  readonly success: boolean;
  readonly uploaded: number;
  readonly downloaded: number;
  readonly deleted: number;
  readonly skipped: number;
  readonly errors: number;
  readonly errorDetails: readonly (string | { readonly fileId: string; readonly error: string })[];
  /** `<file id>:<operation>`; the first filling of a remote folder tells none. */
  readonly successfulTaskKeys?: readonly string[];
  /** Entries of the remote index whose file is gone. */
  readonly danglingFileIds?: readonly string[];
  /** In milliseconds. */
  readonly duration: number;
}

/** Without a network the synchronisation waits for one. */
export interface SyncQueued {
  readonly success: false;
  readonly offline: true;
  readonly error: string;
}

export interface SyncProgress {
  readonly stage: 'scan' | 'execute' | 'commit';
  /** 0 to 1. */
  readonly progress: number;
}

/** Pictures that no note and no todo refers to. */
export interface UnusedImageStats {
  readonly orphanedCount: number;
  readonly totalSizeMB: number;
}

export interface UnusedImageCleanup {
  readonly deletedCount: number;
  /** In bytes. */
  readonly totalSize: number;
}
