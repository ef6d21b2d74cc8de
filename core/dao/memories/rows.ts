import type { MemoryLayer } from '../../../common/types/ai/memory';

/** In `superseded_by` of a memory that was deleted and can still be restored. */
export const SOFT_DELETED = -1;

/** The base model. Rows that name no model got their vector from it. */
export const LEGACY_MODEL = 'Xenova/all-MiniLM-L6-v2';

export interface MemoryRow extends StoredVector {
  readonly id: number;
  readonly content: string;
  readonly metadata: string | null;
  readonly category: string | null;
  readonly memory_type: string | null;
  readonly memory_layer: MemoryLayer | null;
  readonly source: string | null;
  readonly source_key: string | null;
  /** Null while the memory is in use. */
  readonly superseded_by: number | null;
  readonly importance_score: number | null;
  readonly access_count: number | null;
  readonly created_at: number;
  readonly updated_at: number;
}

export interface StoredVector {
  /** The earlier form, a JSON list. */
  readonly embedding: string | null;
  readonly embedding_blob: Buffer | null;
  readonly embedding_model: string | null;
}

export type MemoryText = Pick<MemoryRow, 'id' | 'content'>;

/** A vector never travels without the model that made it: the active one may have changed meanwhile. */
export interface Embedding {
  readonly model: string;
  readonly vector: Float32Array;
}

export interface MemoryContent {
  readonly content: string;
  readonly embedding: Embedding;
  readonly metadata: string;
  readonly category: string | null;
  readonly layer: MemoryLayer | null;
}

export interface NewMemoryRow extends MemoryContent {
  readonly userId: string;
  readonly type: string;
  readonly source: string;
  readonly sourceKey: string | null;
  readonly importance: number;
}
