import path from 'node:path';
import type { AutomaticSpeechRecognitionPipeline } from '@huggingface/transformers';
import { isRecord } from '../../../common/isRecord';
import type { SpeechModelProgress } from '../../../common/types/ai/speech';
import { downloadModelFiles } from '../inference/downloadModelFiles';
import { loadRuntime, type Runtime } from '../inference/loadRuntime';
import { SPEECH_MODEL } from './offlineJob';
import { SAMPLE_RATE } from './readPcmWav';

const FILES = [
  'config.json',
  'generation_config.json',
  'preprocessor_config.json',
  'tokenizer_config.json',
  'tokenizer.json',
  'onnx/encoder_model_quantized.onnx',
  'onnx/decoder_model_merged_quantized.onnx',
];
const CHUNK_SECONDS = 30;
const STRIDE_SECONDS = 5;
const MOST_TOKENS = 440;
/** Silence and noise were seen above 0.75, speech below 0.35. */
const NO_SPEECH = 0.6;

const CHUNK = CHUNK_SECONDS * SAMPLE_RATE;
/** The runtime reads a recording in chunks that overlap on both sides. */
const STEP = CHUNK - 2 * STRIDE_SECONDS * SAMPLE_RATE;

/** A part of a recording in which somebody speaks. */
interface Stretch {
  readonly language?: string;
  readonly start: number;
  end: number;
}

interface ModelSource {
  readonly folder: string;
  /** Where a model that is missing or doesn't load may be fetched anew. */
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
    const local = { localModelPath: folder + path.sep, allowLocalModels: true };
    Object.assign(runtime.env, local, { allowRemoteModels: false, useFSCache: false });
    const open = () =>
      runtime.pipeline('automatic-speech-recognition', SPEECH_MODEL, {
        dtype: 'q8',
        local_files_only: true,
        session_options: { intraOpNumThreads: 1 },
      });
    const download = () =>
      downloadModelFiles({
        modelId: SPEECH_MODEL,
        files: FILES,
        folder: path.join(folder, SPEECH_MODEL),
        onBytes: () => onProgress({ status: 'progress' }),
      });
    return new SpeechModel(runtime, await (mayDownload ? open().catch(() => download().then(open)) : open()));
  }

  async transcribe(samples: Float32Array, language: string | null): Promise<string> {
    const stretches = await this.findSpeech(samples);
    const spoken = language && language !== 'auto' ? language : stretches[0]?.language;
    let texts = '';
    for (const { start, end } of stretches) {
      const { text } = await this.recognise(samples.subarray(start, end), {
        chunk_length_s: CHUNK_SECONDS,
        stride_length_s: STRIDE_SECONDS,
        task: 'transcribe',
        // Without them the model stops at a pause, and the rest of its 30 seconds is lost.
        return_timestamps: true,
        // Without a limit the runtime can hear the same passage again and again, without end.
        max_new_tokens: MOST_TOKENS,
        language: spoken,
      });
      texts += text;
    }
    return texts.trim();
  }

  async release(): Promise<void> {
    await this.recognise.dispose();
  }

  /** The model would put a silent chunk into words, and take it for any language. So these are the very chunks that it gets. */
  private async findSpeech(samples: Float32Array): Promise<Stretch[]> {
    const stretches: Stretch[] = [];
    for (let start = 0, end = 0; end < samples.length; start += STEP) {
      end = start + CHUNK;
      const { language, noSpeech } = await this.listen(samples.subarray(start, end));
      if (noSpeech >= NO_SPEECH) continue;
      const last = stretches.at(-1);
      if (last && start < last.end) last.end = end;
      else stretches.push({ language, start, end });
    }
    return stretches;
  }

  /** Left alone the runtime takes everything for English. The model's first token names the language that it hears. */
  private async listen(
    samples: Float32Array,
  ): Promise<{ readonly language?: string; readonly noSpeech: number }> {
    const { model, processor } = this.recognise;
    const config: unknown = model.generation_config;
    if (!isRecord(config) || !isRecord(config.lang_to_id)) return { noSpeech: 0 };

    const { input_features } = await processor(samples);
    const start = [BigInt(Number(config.decoder_start_token_id))];
    const decoder_input_ids = new this.runtime.Tensor('int64', start, [1, 1]);
    const { logits } = await model({ input_features, decoder_input_ids });
    const scores = Array.from(logits.data, Number);
    const scoreOf = (id: unknown) => scores[Number(id)] ?? -Infinity;
    const [likeliest] = Object.entries(config.lang_to_id)
      .map(([token, id]) => ({ token, score: scoreOf(id) }))
      .sort((a, b) => b.score - a.score);
    const highest = Math.max(...scores);
    const sum = scores.reduce((all, score) => all + Math.exp(score - highest), 0);
    // The vocabulary has the token for "nobody speaks" just before the one for "no timestamps".
    const silence = scoreOf(Number(config.no_timestamps_token_id) - 1);
    return { language: likeliest?.token.replace(/[<|>]/g, ''), noSpeech: Math.exp(silence - highest) / sum };
  }
}
