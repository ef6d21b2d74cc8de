import type { MemoryChange } from '../../../common/types/conversation';
import type {
  FoundMemory,
  ListedMemory,
  MemoryAddition,
  MemoryIndexRun,
  MemoryListOptions,
  MemorySearchOptions,
  MemoryStats,
  MemoryUpdate,
  NewMemoryOptions,
} from '../../../common/types/memory';
import type { MemoryEngineStatus } from '../../../common/types/memoryEngine';
import type { ResultEnvelope } from '../../../common/types/result';

type Promised<Value> = Value | Promise<Value>;

/** What pages need of the long-term memory. */
export interface MemoryServices {
  mem0Service?: MemoryEngineContract;
  migrationService?: MemoryIndexerContract;
}

/** Most of it throws before the engine is ready. */
export interface MemoryEngineContract {
  addMemory(userId: string, content: string, options?: NewMemoryOptions): Promised<MemoryAddition>;
  searchMemories(
    userId: string,
    query: string,
    options?: MemorySearchOptions,
  ): Promised<readonly FoundMemory[]>;
  getMemories(userId: string, options?: MemoryListOptions): Promised<readonly ListedMemory[]>;
  updateMemory(memoryId: number, content: string): Promised<MemoryUpdate>;
  /** Whether there was such a memory. */
  deleteMemory(memoryId: number): Promised<boolean>;
  /** Answers how many memories went. */
  clearUserMemories(userId: string): Promised<number>;
  getStats(userId: string): Promised<MemoryStats>;
  revertChanges(changes: readonly MemoryChange[]): Promised<{ readonly reverted: number }>;
  cleanupMemories(userId: string): Promised<{ readonly removed: number; readonly merged: number }>;

  isAvailable(): boolean;
  getStatus(): Promised<MemoryEngineStatus>;
  initialize(): Promise<ResultEnvelope>;
  downloadModel(modelId: string): Promise<ModelDownload>;
  cancelDownload(): void;
  /** Gives the stored memories new vectors in the background. */
  setActiveModel(modelId: string): Promise<ResultEnvelope>;
  setSetting(key: string, value: unknown): void;
}

export type ModelDownload =
  | { readonly success: true; readonly alreadyInstalled?: true }
  | { readonly success: false; readonly cancelled: true };

/** Keeps a memory of each recent note and todo. */
export interface MemoryIndexerContract {
  /** Set once the hourly indexing has been started. */
  readonly autoMigrateTimer?: unknown;
  /** Joins a run that is under way. */
  migrateAll(userId: string): Promise<MemoryIndexRun>;
  /** Indexes now and every hour. */
  startAutoMigration(userId: string): void;
}
