import type { EventEmitter } from 'node:events';
import type { SyncCategory, SyncResult } from '../../../../common/types/sync/syncService';
import type { AgreedCopy } from '../AgreedCopy';
import type { RemoteClient } from '../RemoteClient';
import type { SyncConfig, SyncEngineEvents } from '../records';
import type { SentRecord } from '../SentRecord';
import type { StorageAdapter } from '../StorageAdapter';
import type { StrayTexts } from '../StrayTexts';
import type { EngineLog } from './EngineLog';
import type { ManifestCache } from './manifest/ManifestCache';

/** What the phases of a synchronisation work with. */
export interface Pass {
  readonly config: SyncConfig;
  readonly client: RemoteClient;
  readonly storage: StorageAdapter;
  readonly cache: ManifestCache;
  readonly sent: SentRecord;
  readonly strays: StrayTexts;
  /** Tables and lists among the settings. */
  readonly agreedSettings: AgreedCopy;
  readonly previews: PreviewRecord;
  /** When this device's own pictures were last looked through for those that nothing shows. */
  readonly images: { collectedAt: number };
  /**
   * Of the pass before and of this one. An earlier one counts for nothing: the passes since have changed what this device
   * remembers of the server.
   */
  readonly idleScans: { readonly before?: IdleScan; now?: IdleScan };
  readonly log: EngineLog;
  readonly events: EventEmitter<SyncEngineEvents>;
  readonly deviceId: string;
  readonly userDataPath: string;
  now(): number;
  wait(milliseconds: number): Promise<void>;
  /** Stores what the user is typing at this moment. */
  saveTyped(): Promise<void>;
}

/** A scan that found nothing to do: what decided about it, and what it came to. */
export interface IdleScan {
  readonly state: string;
  readonly outcome: Omit<SyncResult, 'duration'>;
}

/** What an engine remembers of the whiteboards' preview pictures, from pass to pass. */
interface PreviewRecord {
  /** The SHA-256 of each one that it has uploaded, by sync id. */
  readonly uploaded: Map<string, string>;
  hasMadeFolders: boolean;
}

export function isOn({ config }: Pick<Pass, 'config'>, category: SyncCategory): boolean {
  return config.syncCategories.includes(category);
}
