/**
 * "profile" holds what lastingly describes the user, "semantic" facts, "episodic" what matters for a while,
 * "artifact" one entry for each recent note and todo.
 */
export type MemoryLayer = 'profile' | 'semantic' | 'episodic' | 'artifact';

/** Something that the assistant remembers. Times are milliseconds since the epoch. */
export interface MemoryItem {
  readonly id: number;
  readonly content: string;
  readonly metadata: Readonly<Record<string, unknown>>;
  readonly category: string;
  readonly memory_layer: MemoryLayer;
  /** Who wrote it, for example "user_manual", "ai_auto" or "user_note". */
  readonly source: string;
  /** The note or todo that it follows, as `note:<id>` or `todo:<id>`. */
  readonly source_key: string | null;
  readonly created_at: number;
  readonly updated_at: number;
}

export interface FoundMemory extends MemoryItem {
  /** The rank, made of relevance, age, importance and source. */
  readonly score: number;
  /** The relevance alone, 0 to 1. */
  readonly vecScore: number;
}

export interface ListedMemory extends MemoryItem {
  readonly memory_type: string;
  readonly access_count: number;
}

export interface NewMemoryOptions {
  readonly category?: string;
  /** Without it the category decides. */
  readonly memoryLayer?: MemoryLayer;
  readonly source?: string;
  readonly metadata?: Readonly<Record<string, unknown>>;
  readonly memoryType?: string;
  readonly sourceKey?: string;
}

export interface MemorySearchOptions {
  /** The key of a note or todo whose own entry is left out: it would be the best match of its text. */
  readonly exceptSource?: string;
  readonly limit?: number;
  readonly category?: string;
  readonly layers?: readonly MemoryLayer[];
  /** The least relevance, 0 to 1. */
  readonly threshold?: number;
  /** Another name for `threshold`, which goes first. */
  readonly minScore?: number;
  readonly maxTokens?: number;
  /** False: looking does not count as using. */
  readonly touch?: boolean;
}

export interface MemoryListOptions {
  readonly limit?: number;
  readonly offset?: number;
  readonly category?: string;
  readonly layer?: MemoryLayer;
}

export type MemoryAddition =
  | {
      readonly success: true;
      readonly id: number;
      readonly embedding_dim: number;
      /** The same text was there already; `id` is the old memory. */
      readonly deduplicated?: true;
      /** The memory that this one replaced, because it says nearly the same. */
      readonly superseded?: number;
      /** How much of a longer text was kept. */
      readonly cutTo?: number;
    }
  /** Not worth keeping. */
  | {
      readonly success: false;
      readonly blocked: true;
      readonly reason: 'too_short' | 'no_semantic_value';
      readonly error?: undefined;
    };

export type MemoryUpdate =
  | { readonly success: true; readonly id: number; readonly updated: boolean }
  /** There is no such memory, or the error says why the text can't be kept. */
  | { readonly success: false; readonly updated: false; readonly error?: string };

export interface MemoryStats {
  readonly total: number;
  readonly active: number;
  /** Replaced or deleted, but still there to be restored. */
  readonly superseded: number;
  /** New memories of the last 26 weeks; days (YYYY-MM-DD, local) without any are left out. */
  readonly activity: readonly { readonly day: string; readonly count: number }[];
  readonly by_layer: Readonly<Partial<Record<MemoryLayer, MemoryLayerStats>>>;
  readonly by_category: Readonly<Record<string, { readonly count: number }>>;
  /** Counted since the program started. */
  readonly metrics: {
    readonly searches: number;
    readonly hits: number;
    readonly writes: number;
    readonly blocked: number;
    readonly deduped: number;
    /** A percentage such as "80%", or "N/A". */
    readonly hit_rate: string;
  };
}

interface MemoryLayerStats {
  readonly count: number;
  readonly limit: number;
  /** A percentage such as "24%". */
  readonly usage: string;
}

/** What one round of indexing notes and todos did. */
export interface MemoryIndexRun {
  readonly success: boolean;
  /** The engine was not ready. */
  readonly skipped?: true;
  readonly error?: string;
  readonly memoryCount: number;
  readonly updatedCount?: number;
  readonly skippedCount: number;
  /** One text for each note or todo that failed. */
  readonly errors?: readonly string[];
}
