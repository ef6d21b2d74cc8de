/*
 * Runs in a worker thread and turns each request into one answer: a vector, or an error text with
 * a damage flag. The model stays loaded between requests and is replaced when a request names
 * another. Files are read from the local folder only, as remote models are switched off in the
 * runtime.
 */
import path from 'node:path';
import { parentPort } from 'node:worker_threads';
import type { FeatureExtractionPipeline } from '@huggingface/transformers';
import { errorMessage } from '../../../../common/errorMessage';
import { loadRuntime, type Runtime } from '../../inference/loadRuntime';
import { DamagedModel, type EmbeddingAnswer, type EmbeddingRequest } from './embeddingMessages';

const MODEL_OPTIONS = {
  dtype: 'q8',
  local_files_only: true,
  // Indexing runs behind the user's back, and must not take the computer from them.
  session_options: { intraOpNumThreads: 1 },
} as const;

let runtime: Runtime | undefined;
let loaded: { readonly modelId: string; readonly extract: FeatureExtractionPipeline } | undefined;

// The owner sends the next request only after the answer to the last.
parentPort?.on('message', async (request: EmbeddingRequest) => {
  const answer: EmbeddingAnswer = await embed(request).catch((error) => ({
    error: errorMessage(error),
    isDamaged: error instanceof DamagedModel,
  }));
  parentPort?.postMessage(answer);
});

async function embed(request: EmbeddingRequest): Promise<EmbeddingAnswer> {
  const extract = loaded?.modelId === request.modelId ? loaded.extract : await load(request);
  // Only undefined means "just load"; an empty string is still embedded.
  if (request.text === undefined) return { vector: new Float32Array() };
  // Mean pooling makes one vector of the token vectors, and normalizing gives it length 1, so a
  // dot product equals the cosine.
  const { data } = await extract(request.text, { pooling: 'mean', normalize: true });
  return { vector: Float32Array.from(data, Number) };
}

/** The former model goes only when the new one stands. */
async function load({ modelId, root }: EmbeddingRequest): Promise<FeatureExtractionPipeline> {
  runtime ??= loadRuntime();
  const local = { localModelPath: root + path.sep, allowLocalModels: true };
  Object.assign(runtime.env, local, { allowRemoteModels: false, useFSCache: false });
  // Only a failure here counts as damage. An error from loadRuntime stays an ordinary one, since
  // new files would not cure it.
  const extract = await runtime.pipeline('feature-extraction', modelId, MODEL_OPTIONS).catch((error) => {
    throw new DamagedModel(
      `模型 ${modelId} 无法加载，文件可能已损坏，需要重新下载（${errorMessage(error)}）`,
    );
  });
  await loaded?.extract.dispose();
  loaded = { modelId, extract };
  return extract;
}
