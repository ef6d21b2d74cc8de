export interface EmbeddingRequest {
  readonly modelId: string;
  /** The folder that holds the model's own. */
  readonly root: string;
  /** Without it the model is only loaded. */
  readonly text?: string;
}

/** One for each request, in their order. */
export type EmbeddingAnswer = { readonly vector: Float32Array } | { readonly error: string };
