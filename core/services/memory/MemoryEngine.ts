/*
 * Holds the database connection and the loaded embedding model, and counts as available only while
 * it has both. `initialize` opens the database, reads the stored choice of model, loads that model
 * and activates it; `setActiveModel` uses the same `load`, then stores the choice. The contexts
 * handed out by `requireReady` and `requireWriter` embed through the engine, so they use the model
 * that is current at the time of the call. Since loading takes a while, its outcome is checked
 * against `isClosed`, `isAvailable` or `latestChoice` before it counts. Once closed, an engine
 * cannot be started again.
 */
import { existsSync } from 'node:fs';
import path from 'node:path';
import { fileURLToPath } from 'node:url';
import type { Database } from 'better-sqlite3';
import { errorMessage } from '../../../common/errorMessage';
import type { MemoryEngineStatus } from '../../../common/types/ai/memoryEngine';
import type { ResultEnvelope } from '../../../common/types/result';
import { getInstance } from '../../dao/DatabaseManager';
import { openDatabase } from '../../dao/database/openDatabase';
import { MemoryDAO } from '../../dao/MemoryDAO';
import { type Embedding, LEGACY_MODEL } from '../../dao/memories/rows';
import type { Counters, MemoryContext } from './MemoryContext';
import { type Embedder, EmbeddingThread } from './models/EmbeddingThread';
import { DamagedModel } from './models/embeddingMessages';
import { ModelLibrary } from './models/ModelLibrary';
import { EMBEDDING_MODELS } from './models/modelTable';
import { Reindexer } from './models/Reindexer';

const CLOSED = 'Mem0 service closed';

/**
 * `autoReindex` also decides how `embed` picks its model: with it the engine relies on its own
 * active model, without it the stored choice is read again for each text.
 */
export interface EngineOptions {
  /** Only one of the processes that share the store renews its vectors. */
  readonly autoReindex?: boolean;
  /** Without it a missing base model fails the start, and no model's files are touched. */
  readonly downloadBaseModel?: boolean;
  /**
   * Called only for a file that exists; `openDatabase` takes its place when it is left out.
   */
  readonly openConnection?: (databasePath: string) => Database;
  readonly embedder?: Embedder;
  readonly headerTimeoutMs?: number;
}

/**
 * `load` returns one only after the embedder has run with these files without an error.
 */
interface LoadedModel {
  readonly modelId: string;
  readonly root: string;
}

/** The life of the memory: its connection, its active model, and the way from "idle" to "ready". */
export class MemoryEngine {
  readonly library: ModelLibrary;
  private readonly embedder: Embedder;
  private readonly reindexer: Reindexer;
  private readonly counters: Counters = { searches: 0, hits: 0, writes: 0, blocked: 0, deduped: 0 };
  private state: MemoryEngineStatus['state'] = 'idle';
  private lastError: string | null = null;
  private store?: MemoryDAO;
  private model?: LoadedModel;
  private isStarting = false;
  private isClosed = false;
  /**
   * A new symbol for each call of `setActiveModel`, so that even two choices of the same model can
   * be told apart.
   */
  private latestChoice?: symbol;

  constructor(
    private readonly databasePath: string,
    appDataPath: string,
    private readonly options: EngineOptions,
    private readonly onChange: () => void,
  ) {
    const bundled = fileURLToPath(new URL('../models', import.meta.url));
    const roots = { bundled, user: path.join(appDataPath, 'models') };
    this.library = new ModelLibrary(roots, onChange, options.headerTimeoutMs);
    this.embedder = options.embedder ?? new EmbeddingThread();
    this.reindexer = new Reindexer(this, onChange);
  }

  /**
   * A store whose connection has been closed counts as none, and the next `initialize` then opens
   * a new one.
   */
  get dao(): MemoryDAO | undefined {
    return this.store?.isOpen ? this.store : undefined;
  }

  get activeModel(): string {
    return this.model?.modelId ?? LEGACY_MODEL;
  }

  get status(): Pick<MemoryEngineStatus, 'state' | 'error' | 'activeModel' | 'reindex' | 'download'> {
    const { state, lastError: error, activeModel } = this;
    return { state, error, activeModel, reindex: this.reindexer.progress, download: this.library.progress };
  }

  isAvailable(): boolean {
    return this.model !== undefined && this.dao !== undefined;
  }

  requireReady(): MemoryContext {
    if (!this.model || !this.dao) throw new Error('Mem0 service not initialized');
    // `counters` is the engine's own object, not a copy, so what the operations count adds up
    // across contexts.
    return { dao: this.dao, counters: this.counters, embed: (text) => this.embed(text) };
  }

  /** For who writes what was embedded: another process can have taken the database meanwhile. */
  requireWriter(): MemoryContext {
    const embed = async (text: string) => {
      const embedding = await this.embed(text);
      await getInstance().whenWritable(() => undefined);
      return embedding;
    };
    // The readiness check happens right here, before any text is embedded. The waiting `embed` has
    // to follow the spread, or the plain one would stay in place.
    return { ...this.requireReady(), embed };
  }

  requireDao(): MemoryDAO {
    if (!this.dao) throw new Error('Mem0 database not ready');
    return this.dao;
  }

  async embed(text: string): Promise<Embedding> {
    if (!this.model) throw new Error('Embedder not initialized');
    // The program may have switched the model while another process, such as the MCP server, goes on.
    const chosen = this.options.autoReindex ? this.activeModel : this.resolveStartupModel();
    // Say A is active and the stored choice has become B: `follow` loads B, and this very text is
    // embedded with it. If that fails, A does the work and the next text tries B again.
    const model = chosen === this.activeModel ? this.model : await this.follow(chosen, this.model);
    // Name and vector both come from the local `model`, because `this.model` can change while the
    // embedder is running.
    return { model: model.modelId, vector: await this.embedder.run({ ...model, text }) };
  }

  /**
   * A second call during a start does not wait for the first but fails at once. Nothing is awaited
   * between the check and setting `isStarting`, so two calls cannot both get through.
   */
  async initialize(): Promise<ResultEnvelope> {
    if (this.isAvailable()) return { success: true, message: 'Already initialized' };
    if (this.isClosed) return { success: false, error: CLOSED };
    if (this.isStarting) return { success: false, error: 'Initialization in progress' };
    this.isStarting = true;
    // The previous error stays visible during a new attempt; `activate` clears it.
    this.setState('loading', this.lastError);
    console.log('[Mem0] Starting initialization (v4)...');
    try {
      // After a failed load the database is still open, so another attempt reuses it.
      this.store = this.dao ?? this.open();
      const model = await this.load(this.resolveStartupModel());
      // A model that the user chose meanwhile stays.
      if (!this.isAvailable()) this.activate(model);
      if (this.options.autoReindex) this.reindexer.start();
      return { success: true };
    } catch (error) {
      // The user may have activated another model while the startup model was failing. The engine
      // is then ready, and the failure is not reported.
      return this.isAvailable() ? { success: true } : this.fail(error);
    } finally {
      this.isStarting = false;
    }
  }

  async setActiveModel(modelId: string): Promise<void> {
    if (!EMBEDDING_MODELS.has(modelId)) throw new Error('未知模型');
    // The legacy model is let through without its files, since `load` may be able to fetch them.
    if (modelId !== LEGACY_MODEL && !this.library.findRoot(modelId)) throw new Error('模型尚未下载');
    const dao = this.requireDao();
    const choice = Symbol(modelId);
    // Set before the early return, so that choosing the current model calls off a pending switch:
    // with A active and B loading, choosing A makes the call for B stop after its load, and A
    // stays.
    this.latestChoice = choice;
    if (this.model?.modelId === modelId) return;
    const model = await this.load(modelId);
    if (this.latestChoice !== choice) return;
    // Stored only after a successful load, so a model that fails to load does not become the
    // choice for the next start.
    dao.writeSetting('embedding_model', model.modelId);
    this.activate(model);
    this.reindexer.start();
  }

  /** For good. Settles when no inference is under way any more. */
  async close(): Promise<void> {
    // Has to come first: a load still under way checks it at its end and throws instead of
    // bringing the engine back to life.
    this.isClosed = true;
    this.library.close();
    this.model = undefined;
    this.dao?.close();
    await this.embedder.close();
    console.log('[Mem0] Service closed');
  }

  private open(): MemoryDAO {
    // SQLite by default creates a file that is missing, so a wrong path could otherwise pass for
    // an empty memory.
    if (!existsSync(this.databasePath)) throw new Error(`Database not found: ${this.databasePath}`);
    const connection = (this.options.openConnection ?? openDatabase)(this.databasePath);
    console.log('[Mem0] Database connected:', this.databasePath);
    return new MemoryDAO(connection);
  }

  private resolveStartupModel(): string {
    const stored = String(this.dao?.readSetting('embedding_model') ?? LEGACY_MODEL);
    if (stored === LEGACY_MODEL || (EMBEDDING_MODELS.has(stored) && this.library.findRoot(stored)))
      return stored;
    console.warn('[Mem0] Embedding model', stored, 'not installed, falling back to', LEGACY_MODEL);
    // The stored choice is not overwritten, so it applies again once its files are found.
    return LEGACY_MODEL;
  }

  /**
   * Sets the model without `setState` and writes no setting, as the choice was already stored.
   */
  private async follow(chosen: string, current: LoadedModel): Promise<LoadedModel> {
    try {
      this.model = await this.load(chosen);
      return this.model;
    } catch (error) {
      console.warn('[Mem0] Going on with', current.modelId, errorMessage(error));
      return current;
    }
  }

  private async load(modelId: string): Promise<LoadedModel> {
    console.log('[Mem0] Loading embedding model', modelId);
    const mayFetch = modelId === LEGACY_MODEL && this.options.downloadBaseModel;
    if (mayFetch && !this.library.findRoot(modelId)) await this.library.fetchBaseModel(modelId);
    const root = this.library.findRoot(modelId);
    if (!root) throw new Error(`模型 ${modelId} 尚未下载`);
    try {
      // A run without text, so that unusable files show up before the model becomes active.
      await this.embedder.run({ modelId, root });
    } catch (error) {
      // Even when the damaged files are set aside, the error goes on and this attempt fails.
      if (error instanceof DamagedModel && this.options.downloadBaseModel)
        await this.library.setAside(modelId);
      throw error;
    }
    if (this.isClosed) throw new Error(CLOSED);
    console.log('[Mem0] Embedding model loaded:', modelId);
    return { modelId, root };
  }

  private activate(model: LoadedModel): void {
    // The model must be set before the state, because `setState` reports at once and listeners may
    // ask whether the memory is available.
    this.model = model;
    this.setState('ready', null);
    console.log('[Mem0] Ready with', model.modelId);
  }

  private fail(cause: unknown): ResultEnvelope {
    // Some failures of native code carry no message.
    const error = errorMessage(cause) || String(cause) || '未知错误';
    if (!this.isClosed) {
      this.setState('failed', error);
      // Only a trace: whoever started the engine tells of the failure.
      console.log('[Mem0] Initialization failed, going on without memory:', error);
    }
    return { success: false, error };
  }

  private setState(state: MemoryEngineStatus['state'], error: string | null): void {
    this.state = state;
    this.lastError = error;
    this.onChange();
  }
}
