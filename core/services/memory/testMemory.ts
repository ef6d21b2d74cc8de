import path from 'node:path';
import { afterEach, beforeEach } from 'vitest';
import { installModel, MODEL_IDS } from '../../../tests/support/models/ModelHub';
import type { DatabaseManager } from '../../dao/DatabaseManager';
import { useTestDatabase } from '../../dao/testDatabase';
import { Mem0Service } from './Mem0Service';
import type { EngineOptions } from './MemoryEngine';
import type { Embedder } from './models/EmbeddingThread';
import type { EmbeddingRequest } from './models/embeddingMessages';

export const USER = 'current_user';

/** Hands in the vectors that a test names. Any other text is like nothing. */
class GivenVectors implements Embedder {
  readonly vectors = new Map<string, readonly number[]>();
  readonly texts: string[] = [];
  /** Lets a test hold up or fail a request. */
  onRequest: (request: EmbeddingRequest) => unknown = () => {};

  async run(request: EmbeddingRequest): Promise<Float32Array> {
    if (request.text !== undefined) this.texts.push(request.text);
    await this.onRequest(request);
    return Float32Array.from(this.vectors.get(request.text ?? '') ?? [0, 0]);
  }

  async close(): Promise<void> {}
}

/** A real store in a real database, with both models counting as installed. */
export class TestMemory {
  embedder = new GivenVectors();
  service = new Mem0Service('', '');

  constructor(readonly manager: DatabaseManager) {}

  get db() {
    return this.manager.getDatabase();
  }

  get folder(): string {
    return path.dirname(this.db.name);
  }

  /** As at the next start of the program, before `initialize`. */
  async renew(options: EngineOptions = {}): Promise<Mem0Service> {
    await this.service.close();
    this.embedder = new GivenVectors();
    this.service = new Mem0Service(this.db.name, this.folder, { embedder: this.embedder, ...options });
    return this.service;
  }

  /** A row as an earlier day or version may have left it. Answers its id. */
  insert(columns: Readonly<Record<string, unknown>>): number {
    const row = {
      user_id: USER,
      content: 'a memory',
      created_at: Date.now(),
      updated_at: Date.now(),
      ...columns,
    };
    const names = Object.keys(row);
    const sql = `INSERT INTO mem0_memories (${names.join()}) VALUES (${names.map((name) => `@${name}`).join()})`;
    return Number(this.db.prepare(sql).run(row).lastInsertRowid);
  }

  /** Of all rows, in the order of their ids. */
  column(expression: string): unknown[] {
    return this.db.prepare(`SELECT ${expression} FROM mem0_memories ORDER BY id`).pluck().all();
  }
}

/** Gives each test of a file a memory that is ready and empty. */
export function useMemory(manager = useTestDatabase()): TestMemory {
  const memory = new TestMemory(manager);
  beforeEach(async () => {
    installModel(memory.folder, MODEL_IDS.base);
    installModel(memory.folder, MODEL_IDS.multilingual);
    await (await memory.renew()).initialize();
  });
  afterEach(() => memory.service.close());
  return memory;
}
