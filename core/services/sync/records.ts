import type { NoteItem, SyncConflict } from '../../../common/types/sync/sync';
import type { SyncCategory, SyncProgress, SyncResult } from '../../../common/types/sync/syncService';
import type { SettingValues } from '../../../common/types/system/setting';
import type { TodoRecord } from '../../../common/types/todos/todo';

export interface SyncConfig {
  /** Without a "/" at its end. */
  readonly baseUrl: string;
  readonly username: string;
  readonly password: string;
  /** Begins and ends with "/". */
  readonly rootPath: string;
  readonly retryAttempts: number;
  /** Anything but "ask" lets the time of the changes decide. */
  readonly conflictStrategy: string;
  readonly enableDebugLog: boolean;
  /** May be replaced between two passes. */
  syncCategories: readonly SyncCategory[];
  /** Without it nobody is asked. */
  readonly syncIPCHandler?: ConflictPrompter | null;
}

export type ConflictQuestion = Omit<SyncConflict, 'conflictId'>;

export interface ConflictPrompter {
  /** Fails when the user cancels or doesn't answer. */
  requestConflictResolution(conflict: ConflictQuestion): Promise<'local' | 'remote'>;
}

export interface SyncEngineEvents {
  syncStart: [];
  syncProgress: [progress: SyncProgress];
  syncComplete: [result: SyncResult];
  syncError: [error: unknown];
  /** Told at once, whatever becomes of the pass: an open editor would undo the change with its next save. */
  localDataChanged: [change: LocalDataChange];
  disasterPreventionTriggered: [
    report: {
      readonly type: 'local-empty-cloud-full';
      readonly blocked: number;
      readonly cloudActive: number;
    },
  ];
  imageUploadFailed: [report: FailedImages];
  imageDownloadFailed: [report: FailedImages];
}

/** What a pass wrote into the database. A note may be new, changed or in the trash now. */
export type LocalDataChange =
  | { readonly kind: 'note'; readonly syncId: string; readonly replaced?: NoteItem | null }
  | { readonly kind: 'todos' | 'settings' };

interface FailedImages {
  readonly failed: readonly string[];
  readonly total: number;
}

/** A todo in the form in which devices exchange it. Due dates travel as they are stored. */
export type TodoItem = Omit<TodoRecord, 'id' | 'sync_id' | 'is_completed' | TodoTime> & {
  /** The sync id. */
  readonly id: string;
  /** The row on this device; it never leaves it. */
  readonly db_id?: number;
  readonly done: boolean;
  readonly created_at: number;
  readonly updated_at: number;
  readonly deleted_at: number | null;
  readonly completed_at: number | null;
};

type TodoTime = 'created_at' | 'updated_at' | 'deleted_at' | 'completed_at';

/** A todo from whichever device: any field but the id may be missing or of another form. */
export type ListedTodo = { readonly id: string; readonly [field: string]: unknown };

/** The settings that may leave the device. */
export type SettingsData = SettingValues;

export type SettingsWithTimestamps = {
  readonly values: SettingsData;
  /** When each value last changed. */
  readonly timestamps: Readonly<Record<string, number>>;
};

export type TimestampedSettings = SettingsWithTimestamps & { readonly __schema: 'kv-ts' };

/** What `settings.json` holds. Older devices know the plain form only. */
export type SettingsPayload = SettingsData | TimestampedSettings;

export function withoutRowId<Item extends { readonly db_id?: unknown }>(item: Item): Omit<Item, 'db_id'> {
  const { db_id: _, ...rest } = item;
  return rest;
}
