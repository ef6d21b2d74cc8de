import type { SyncAccount } from '../sync/connectPayload';

/** What the core needs of the synchronisation with the user's other devices. */
export interface SyncServices {
  syncService?: {
    /** The saved account, or nothing while its user name or its password is missing. */
    getConnectionSecrets(): SyncAccount | null;
    stopAutoSync?(): void;
  };
}
