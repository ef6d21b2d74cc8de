/** The part of the program that turns texts into vectors and compares them. */
export interface MemoryEngineStatus {
  readonly state: 'idle' | 'loading' | 'ready' | 'failed';
  readonly error: string | null;
  /** The id of the model in use. */
  readonly activeModel: string;
  readonly models: readonly EmbeddingModel[];
  /** Stored memories are being given vectors of a new model. */
  readonly reindex: { readonly done: number; readonly total: number } | null;
  /** In bytes; the total is an estimate. */
  readonly download: { readonly modelId: string; readonly loaded: number; readonly total: number } | null;
  /** The assistant stores memories by itself. */
  readonly autoMemory: boolean;
  /** When notes and todos were last indexed, in milliseconds. */
  readonly lastIndexedAt: number | null;
}

export interface EmbeddingModel {
  readonly id: string;
  readonly label: string;
  readonly description: string;
  readonly sizeMB: number;
  /** It comes with the program and cannot be downloaded. */
  readonly bundled: boolean;
  readonly installed: boolean;
  readonly active: boolean;
}
