/*
 * Builds the files of a tiny Whisper model whose answers are fixed: the encoder passes the
 * features through, and the decoder looks up the successor of each token in a table of scores. A
 * prompt of start, language and task leads to a time token for that language, then to its one text
 * token, then to the end. The ids in `ID` hold the parts together, as rows and columns of the
 * tables, as vocabulary entries and as values in the configuration.
 */
import { encodeGraph, FLOAT, INT64, port, specialToken, type TestModel, table } from './onnx';

/** What the model hears in any recording, by the language that it is told. */
export const HEARD = { en: 'Hello world', zh: '你好世界' } as const;

/**
 * The ids run from 0 without a gap, because their count gives the tables their size.
 */
const ID = {
  ...{ en: 0, zh: 1, end: 2, start: 3, inEn: 4, inZh: 5, transcribe: 6 },
  ...{ nobody: 7, noTimes: 8, atEn: 9, atZh: 10 },
} as const;
/**
 * Must follow the order of `ID` from `end` on, since the index is added to 2: `nospeech`, at index
 * 5, gets 7, which is `nobody`.
 */
const SPECIAL = [
  ...['endoftext', 'startoftranscript', 'en', 'zh', 'transcribe'],
  ...['nospeech', 'notimestamps', '0.00', '0.02'],
];
const TOKENS = Object.keys(ID).length;
/**
 * Has to agree with the preprocessor's settings: 480,000 samples in hops of 160 are 3000 frames,
 * with 80 features each.
 */
const FEATURES = ['batch', 80, 3000];

/** What it answers when it is asked for the language. */
const DETECTED = { en: ID.inEn, zh: ID.inZh, nobody: ID.nobody };

/** A real speech model that reads each next token from a table. */
export function speechModel({
  detects = 'zh',
}: {
  readonly detects?: keyof typeof DETECTED;
} = {}): TestModel {
  const ends = { decoder_start_token_id: ID.start, eos_token_id: ID.end, pad_token_id: ID.end };
  return {
    'config.json': JSON.stringify({
      model_type: 'whisper',
      is_encoder_decoder: true,
      ...{ d_model: 8, max_source_positions: 1500, vocab_size: TOKENS },
      ...{ encoder_layers: 0, decoder_layers: 0, encoder_attention_heads: 1, decoder_attention_heads: 1 },
      ...ends,
    }),
    'generation_config.json': JSON.stringify({
      is_multilingual: true,
      lang_to_id: { '<|en|>': ID.inEn, '<|zh|>': ID.inZh },
      task_to_id: { transcribe: ID.transcribe },
      no_timestamps_token_id: ID.noTimes,
      max_length: 16,
      ...ends,
    }),
    'preprocessor_config.json': JSON.stringify({
      feature_extractor_type: 'WhisperFeatureExtractor',
      processor_class: 'WhisperProcessor',
      ...{ feature_size: 80, sampling_rate: 16_000, hop_length: 160, n_fft: 400 },
      ...{ chunk_length: 30, n_samples: 480_000, nb_max_frames: 3000 },
    }),
    'tokenizer_config.json': JSON.stringify({ tokenizer_class: 'WhisperTokenizer' }),
    'tokenizer.json': JSON.stringify(byteLevelTokenizer()),
    'onnx/encoder_model_quantized.onnx': encodeGraph({
      input: [port('input_features', FLOAT, ...FEATURES)],
      node: [{ opType: 'Identity', input: ['input_features'], output: ['last_hidden_state'] }],
      output: [port('last_hidden_state', FLOAT, ...FEATURES)],
    }),
    'onnx/decoder_model_merged_quantized.onnx': decoder(DETECTED[detects]),
  };
}

/** Only the first token is chosen with the whole prompt in view: its time, by the language, stands for the text. */
function decoder(detected: number): Uint8Array {
  const next = {
    ...{ [ID.start]: [detected], [ID.transcribe]: [ID.atEn, ID.atZh] },
    ...{ [ID.atEn]: [ID.en], [ID.atZh]: [ID.zh], [ID.en]: [ID.end], [ID.zh]: [ID.end] },
  };
  // Breaks the tie between the two times. After `start`, `inZh`, `transcribe` the last row gives
  // both of them 10, and the running sum over the prompt adds 1 to `atZh`: 11 against 10. That 1
  // stays for later tokens, but loses to the 10 of their own successor.
  const leaning = { [ID.inEn]: [ID.atEn], [ID.inZh]: [ID.atZh] };
  return encodeGraph({
    input: [port('input_ids', INT64, 'batch', 'tokens'), port('encoder_hidden_states', FLOAT, ...FEATURES)],
    initializer: [
      table('next', scores(next, 10)),
      table('leaning', scores(leaning, 1)),
      { name: 'along', dataType: INT64, dims: [], int64Data: [1] },
    ],
    node: [
      { opType: 'Gather', input: ['next', 'input_ids'], output: ['following'] },
      { opType: 'Gather', input: ['leaning', 'input_ids'], output: ['leanings'] },
      { opType: 'CumSum', input: ['leanings', 'along'], output: ['language'] },
      { opType: 'Add', input: ['following', 'language'], output: ['logits'] },
    ],
    output: [port('logits', FLOAT, 'batch', 'tokens', TOKENS)],
  });
}

/**
 * The row is the token just read, the column the one that may follow. A token without an entry
 * gets zeros.
 */
function scores(favoured: Readonly<Record<number, readonly number[]>>, score: number): Float32Array[] {
  return Array.from({ length: TOKENS }, (_, token) =>
    new Float32Array(TOKENS).map((_zero, other) => (favoured[token]?.includes(other) ? score : 0)),
  );
}

function byteLevelTokenizer() {
  const byteLevel = { type: 'ByteLevel', add_prefix_space: false, trim_offsets: true };
  return {
    added_tokens: SPECIAL.map((name, index) => specialToken(`<|${name}|>`, ID.end + index)),
    normalizer: null,
    pre_tokenizer: byteLevel,
    post_processor: null,
    decoder: byteLevel,
    model: { type: 'BPE', vocab: { [spell(` ${HEARD.en}`)]: ID.en, [spell(HEARD.zh)]: ID.zh }, merges: [] },
  };
}

/** Such a vocabulary writes each byte as one visible character; the invisible ones are moved behind 255. */
function spell(text: string): string {
  const invisible = Array.from({ length: 256 }, (_, byte) => byte).filter(
    (byte) => byte <= 32 || (byte >= 127 && byte <= 160) || byte === 173,
  );
  // The place among the invisible bytes counts: a space is byte 32 at index 32 and becomes 288,
  // `Ġ`.
  const shown = (byte: number) => (invisible.includes(byte) ? 256 + invisible.indexOf(byte) : byte);
  return String.fromCharCode(...[...Buffer.from(text)].map(shown));
}
