export interface EmbeddingRequest {
  readonly modelId: string;
  /** The folder that holds the model's own. */
  readonly root: string;
  /** Without it the model is only loaded. */
  readonly text?: string;
}

/** The runtime is there, and cannot read the model's files. */
export class DamagedModel extends Error {}

/** One for each request, in their order. */
export type EmbeddingAnswer =
  { readonly vector: Float32Array } | { readonly error: string; readonly isDamaged?: boolean };
