/*
 * Gives the rest of the program one object for all memory work; nearly every method takes what it
 * needs from the engine and hands the job to a function of a neighbouring module. What is taken
 * sets the precondition: `dao` lets a read come up empty, `requireDao` asks for an open database,
 * and `requireReady` and `requireWriter` ask for a loaded model too; these three throw when their
 * part is missing. So most operations need a successful `initialize` first, while status and
 * settings can be read at any time. Changes in the engine and written settings both end in
 * `announce`, which emits a freshly built status.
 */
import { EventEmitter } from 'node:events';
import { errorMessage } from '../../../common/errorMessage';
import { MEMORY_USER_ID } from '../../../common/memoryUser';
import type {
  MemoryListOptions,
  MemorySearchOptions,
  NewMemoryOptions,
} from '../../../common/types/ai/memory';
import type { EmbeddingModel, MemoryEngineStatus } from '../../../common/types/ai/memoryEngine';
import type { ResultEnvelope } from '../../../common/types/result';
import type { Words } from '../../dao/memories/RecentItems';
import { LEGACY_MODEL } from '../../dao/memories/rows';
import { blobToVector, vectorToBlob } from '../../dao/memories/vectorBlob';
import { addMemory } from './addMemory';
import {
  revertChanges,
  softDeleteMemory,
  supersedeMemory,
  type UndoableChange,
  updateMemory,
} from './changes';
import { deleteAndForget, deleteAndForgetAll, isForgotten } from './forgotten';
import { cleanUp, getStats } from './governance';
import { countExcess } from './insertion';
import { type Metadata, toListed } from './items';
import { type EngineOptions, MemoryEngine } from './MemoryEngine';
import type { ModelDownload } from './models/ModelLibrary';
import { EMBEDDING_MODELS } from './models/modelTable';
import { backfillEmbeddings } from './models/Reindexer';
import { searchMemories } from './search';
import { getSourceIndex, mergeMemoryMetadata, type SourceMemory, upsertSourceMemory } from './sourceMemories';
import { bigramSet, jaccard, keywordTerms, normalizeText } from './text';
import { cosineSimilarity } from './vectors';

interface ProfileMemory {
  readonly content: string;
  readonly category: string;
  readonly importance_score: number;
}

/** The assistant's long-term memory: short texts about the user and their notes, found by meaning. */
export class Mem0Service extends EventEmitter<{ status: [MemoryEngineStatus] }> {
  static readonly EMBEDDING_MODELS = EMBEDDING_MODELS;
  static readonly LEGACY_MODEL = LEGACY_MODEL;
  static readonly keywordTerms = keywordTerms;
  static readonly bigramSet = bigramSet;
  static readonly jaccard = jaccard;
  static readonly normalizeText = normalizeText;

  readonly vectorToBlob = vectorToBlob;
  readonly blobToVector = blobToVector;
  readonly cosineSimilarity = cosineSimilarity;

  private readonly engine: MemoryEngine;

  /** Opens nothing yet. */
  constructor(databasePath: string, appDataPath: string, options: EngineOptions = {}) {
    super();
    // The callback reads `this.engine`, which is set only when this constructor call returns. A
    // change reported before that would throw inside `announce` and be dropped there.
    this.engine = new MemoryEngine(databasePath, appDataPath, options, () => this.announce());
  }

  /** Never throws. After a failure it can be tried again. */
  initialize(): Promise<ResultEnvelope> {
    return this.engine.initialize();
  }

  isAvailable(): boolean {
    return this.engine.isAvailable();
  }

  /** To be awaited before the process ends. */
  close(): Promise<void> {
    return this.engine.close();
  }

  /**
   * Answers in every state. Without an open database the model list is empty, `lastIndexedAt` is
   * null and `autoMemory` is true, because only a stored `false` turns it off.
   */
  getStatus(): MemoryEngineStatus {
    const lastRun = this.getSetting('index_last_run');
    return {
      ...this.engine.status,
      models: this.engine.dao ? this.getModels() : [],
      autoMemory: this.getSetting('auto_memory') !== false,
      lastIndexedAt: typeof lastRun === 'number' ? lastRun : null,
    };
  }

  /**
   * Because of `??` a stored `false`, 0 or empty string is returned as it is. The default stands
   * in for a setting that is null or unset, and for a closed database.
   */
  getSetting(key: string, defaultValue: unknown = null): unknown {
    return this.engine.dao?.readSetting(key) ?? defaultValue;
  }

  /**
   * Throws without an open database, where `getSetting` falls back. The value is written first, so
   * that the status sent out already contains it.
   */
  setSetting(key: string, value: unknown): void {
    this.engine.requireDao().writeSetting(key, value);
    this.announce();
  }

  /**
   * `async` matters here: when the engine is not ready, `requireWriter` throws, and the caller
   * gets a rejected promise instead of an exception at the call.
   */
  async addMemory(userId: string, content: string, options?: NewMemoryOptions) {
    return addMemory(this.engine.requireWriter(), userId, content ?? '', options ?? {});
  }

  async upsertSourceMemory(userId: string, sourceKey: string, content: string, options?: NewMemoryOptions) {
    // `sourceKey` comes after the spread, so the argument wins over a key of that name in the
    // options.
    return upsertSourceMemory(this.engine.requireWriter(), userId, content ?? '', { ...options, sourceKey });
  }

  /**
   * An empty map can also mean that the database is not open, not just that nothing is indexed.
   */
  getSourceIndex(userId: string, prefix: string): Map<string, SourceMemory> {
    return this.engine.dao ? getSourceIndex(this.engine.dao, userId, prefix) : new Map();
  }

  /** How many memories have to go before that of one more note or todo fits. */
  countExcessArtifacts(userId: string): number {
    return countExcess(this.engine.requireDao(), userId, 'artifact');
  }

  /**
   * Without an open database the patch is dropped silently.
   */
  mergeMemoryMetadata(memoryId: number, patch: Metadata): void {
    if (this.engine.dao) mergeMemoryMetadata(this.engine.dao, memoryId, patch);
  }

  async updateMemory(memoryId: number, content: string, options?: NewMemoryOptions) {
    return updateMemory(this.engine.requireWriter(), memoryId, content, options ?? {});
  }

  async supersedeMemory(userId: string, oldId: number, content: string, options?: NewMemoryOptions) {
    return supersedeMemory(this.engine.requireWriter(), userId, oldId, content, options ?? {});
  }

  /**
   * The row stays and is only marked, so `revertChanges` can bring it back. `deleteMemory` removes
   * it for good.
   */
  softDeleteMemory(memoryId: number) {
    return softDeleteMemory(this.engine.requireDao(), memoryId);
  }

  revertChanges(changes?: readonly UndoableChange[]) {
    return { reverted: revertChanges(this.engine.requireDao(), changes ?? []) };
  }

  async deleteMemory(memoryId: number): Promise<boolean> {
    return deleteAndForget(this.engine.requireReady().dao, memoryId);
  }

  /** For want of room: unlike what the user deletes, it can come back. */
  evictMemory(memoryId: number): void {
    this.engine.requireDao().write.delete(memoryId);
  }

  /** Whether the user has deleted the memory of this note or todo. */
  isForgotten(words: Words): boolean {
    return this.engine.dao !== undefined && isForgotten(this.engine.dao, words);
  }

  async clearUserMemories(userId: string): Promise<number> {
    const { dao } = this.engine.requireReady();
    // Those of a plugin's own user follow no notes.
    const isUser = userId === MEMORY_USER_ID;
    const count = isUser ? await deleteAndForgetAll(dao, userId) : dao.write.deleteAllOf(userId);
    console.log('[Mem0] Cleared', count);
    return count;
  }

  async searchMemories(userId: string, query: string, options?: MemorySearchOptions) {
    return searchMemories(this.engine.requireReady(), userId, query ?? '', options ?? {});
  }

  /**
   * Never rejects: without a ready engine, or when the query fails, the profile is simply empty. A
   * missing model is enough for that, although the query itself uses only the database.
   */
  async getProfileMemories(userId: string, limit = 20): Promise<ProfileMemory[]> {
    try {
      return this.isAvailable() ? this.engine.requireDao().find.profile(userId, limit) : [];
    } catch (error) {
      console.warn('[Mem0] getProfileMemories failed:', errorMessage(error));
      return [];
    }
  }

  async getMemories(userId: string, options?: MemoryListOptions) {
    const { limit, offset, category, layer } = options ?? {};
    // `||` also replaces 0 and NaN: a limit of 0 becomes 50, while 10.7 is cut to 10. Negative
    // numbers pass through unchanged.
    const page = { limit: Math.trunc(limit || 50), offset: Math.trunc(offset || 0) };
    const { dao } = this.engine.requireReady();
    return dao.find.active({ userId, category, layers: layer ? [layer] : [], ...page }).map(toListed);
  }

  /** Nothing when there is no such memory, or it is forgotten. */
  getContent(memoryId: number): string | undefined {
    return this.engine.dao?.find.activeById(memoryId)?.content;
  }

  async cleanupMemories(userId: string) {
    // `merged` is constantly 0, as cleaning up only removes.
    return { removed: cleanUp(this.engine.requireReady(), userId), merged: 0 };
  }

  async getStats(userId: string) {
    return getStats(this.engine.requireReady(), userId);
  }

  /**
   * The name of the model is dropped here. Vectors of different models cannot be compared, so a
   * result should not be kept beyond a switch of models.
   */
  async textToVector(text: string): Promise<Float32Array> {
    return (await this.engine.embed(text)).vector;
  }

  /**
   * An entry marked as active need not be loaded: until a model is, `activeModel` answers with
   * `LEGACY_MODEL`.
   */
  getModels(): EmbeddingModel[] {
    const { library, activeModel } = this.engine;
    return [...EMBEDDING_MODELS].map(([id, { label, description, sizeMB, bundled }]) => {
      const installed = library.findRoot(id) !== undefined;
      return { id, label, description, sizeMB, bundled, installed, active: id === activeModel };
    });
  }

  downloadModel(modelId: string): Promise<ModelDownload> {
    return this.engine.library.download(modelId);
  }

  cancelDownload(): void {
    this.engine.library.cancelDownload();
  }

  /**
   * Success does not prove that this model is now active: a call overtaken by a later choice ends
   * quietly and reports success as well. Failures arrive as rejections, never as `success: false`.
   */
  async setActiveModel(modelId: string): Promise<ResultEnvelope> {
    await this.engine.setActiveModel(modelId);
    return { success: true };
  }

  async backfillEmbeddings(userId?: string): Promise<number> {
    return backfillEmbeddings(this.engine.requireReady(), userId);
  }

  private announce(): void {
    // Listeners run synchronously inside `emit`. Without the `try`, one that throws would make
    // `setSetting` fail after its value was already written.
    try {
      this.emit('status', this.getStatus());
    } catch {
      // A listener's trouble is none of the operation that had something to tell.
    }
  }
}
