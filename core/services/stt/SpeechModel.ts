import path from 'node:path';
import type { AutomaticSpeechRecognitionPipeline } from '@huggingface/transformers';
import { isRecord } from '../../../common/isRecord';
import type { SpeechModelProgress } from '../../../common/types/ai/speech';
import { getShell } from '../../shell';
import { loadRuntime, type Runtime } from '../inference/loadRuntime';
import { getModelHosts } from '../inference/modelHosts';
import { SPEECH_MODEL } from './offlineJob';
import { SAMPLE_RATE } from './readPcmWav';

const CHUNK_SECONDS = 30;
const STRIDE_SECONDS = 5;

interface ModelSource {
  readonly folder: string;
  readonly mayDownload: boolean;
  readonly onProgress: (progress: SpeechModelProgress) => void;
}

/** The loaded speech model. For a worker thread only. */
export class SpeechModel {
  private constructor(
    private readonly runtime: Runtime,
    private readonly recognise: AutomaticSpeechRecognitionPipeline,
  ) {}

  static async load({ folder, mayDownload, onProgress }: ModelSource): Promise<SpeechModel> {
    const runtime = loadRuntime();
    const { env } = runtime;
    env.cacheDir = folder;
    env.localModelPath = folder + path.sep;
    env.allowLocalModels = true;
    env.allowRemoteModels = mayDownload;
    env.remoteHost = `${getModelHosts()[0]}/`;
    env.fetch = fetchThroughProxy;
    const recognise = await runtime.pipeline('automatic-speech-recognition', SPEECH_MODEL, {
      dtype: 'q8',
      local_files_only: !mayDownload,
      session_options: { intraOpNumThreads: 1 },
      progress_callback: (info) =>
        onProgress({ status: info.status, progress: 'progress' in info ? info.progress : undefined }),
    });
    return new SpeechModel(runtime, recognise);
  }

  async transcribe(samples: Float32Array, language: string | null): Promise<string> {
    const { text } = await this.recognise(samples, {
      chunk_length_s: CHUNK_SECONDS,
      stride_length_s: STRIDE_SECONDS,
      task: 'transcribe',
      language: language && language !== 'auto' ? language : await this.detectLanguage(samples),
    });
    return text.trim();
  }

  async release(): Promise<void> {
    await this.recognise.dispose();
  }

  /** Left alone the runtime takes everything for English. The model's first token names the language that it hears. */
  private async detectLanguage(samples: Float32Array): Promise<string | undefined> {
    const { model, processor } = this.recognise;
    const config: unknown = model.generation_config;
    if (!isRecord(config) || !isRecord(config.lang_to_id)) return undefined;

    const { input_features } = await processor(samples.subarray(0, CHUNK_SECONDS * SAMPLE_RATE));
    const start = [BigInt(Number(config.decoder_start_token_id))];
    const decoder_input_ids = new this.runtime.Tensor('int64', start, [1, 1]);
    const { logits } = await model({ input_features, decoder_input_ids });
    const [likeliest] = Object.entries(config.lang_to_id)
      .map(([token, id]) => ({ token, score: Number(logits.data[Number(id)]) }))
      .sort((a, b) => b.score - a.score);
    return likeliest?.token.replace(/[<|>]/g, '');
  }
}

/** The runtime keeps a file only when it comes in a `Response` of Node.js itself. */
async function fetchThroughProxy(address: string | URL, options?: RequestInit): Promise<Response> {
  const { body, status, headers } = await getShell().network.fetch(address, options);
  return new Response(body, { status, headers: [...headers] });
}
