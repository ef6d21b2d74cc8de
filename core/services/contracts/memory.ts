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
  /** What lastingly describes the user, the most important first. Never throws: it answers none instead. */
  getProfileMemories(userId: string, limit?: number): Promised<readonly ProfileMemory[]>;
  updateMemory(
    memoryId: number,
    content: string,
    options?: Pick<NewMemoryOptions, 'category' | 'memoryLayer' | 'metadata'>,
  ): Promised<MemoryUpdate>;
  /** Puts a new memory in the place of one that can still be restored. Null when that one is not in use. */
  supersedeMemory(
    userId: string,
    oldId: number,
    content: string,
    options?: Omit<NewMemoryOptions, 'category' | 'memoryLayer'>,
  ): Promised<{ readonly id: number; readonly previousContent: string } | null>;
  /** Takes a memory out of use; it can still be restored. Null when it is not in use. */
  softDeleteMemory(memoryId: number): { readonly previousContent: string } | null;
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
  getSetting(key: string, defaultValue?: unknown): unknown;
  setSetting(key: string, value: unknown): void;
}

export interface ProfileMemory {
  readonly content: string;
  readonly category: string;
  readonly importance_score: number;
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
