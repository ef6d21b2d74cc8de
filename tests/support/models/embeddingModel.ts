import { encodeGraph, FLOAT, INT64, port, specialToken, type TestModel, table } from './onnx';

const DIMENSIONS = 384;
const UNKNOWN = '[UNK]';

/** Words of one group mean the same. A Chinese word is a single character. */
const MEANINGS = [
  ['coffee', 'espresso', 'latte', '咖', '啡'],
  ['running', 'jogging', 'marathon', '跑', '步'],
  ['travel', 'journey', 'trip', '旅', '游'],
];

/**
 * A real sentence model that only looks words up: each meaning has an axis of its own, and other words count for
 * nothing. Models with another `firstAxis` give vectors that have nothing in common.
 */
export function embeddingModel({ meanings = MEANINGS, firstAxis = 0 } = {}): TestModel {
  const words = [UNKNOWN, ...meanings.flat()];
  const rows = [
    onAxis(DIMENSIONS - 1 - firstAxis, 0.001),
    ...meanings.flatMap((group, index) => group.map(() => onAxis(firstAxis + index, 1))),
  ];
  return {
    'config.json': JSON.stringify({ model_type: 'bert', hidden_size: DIMENSIONS }),
    'tokenizer_config.json': JSON.stringify({
      tokenizer_class: 'BertTokenizer',
      model_max_length: 512,
      unk_token: UNKNOWN,
      pad_token: UNKNOWN,
    }),
    'tokenizer.json': JSON.stringify(wordPieceTokenizer(words)),
    'onnx/model_quantized.onnx': encodeGraph({
      input: [port('input_ids', INT64, 'batch', 'tokens')],
      initializer: [table('words', rows)],
      node: [{ opType: 'Gather', input: ['words', 'input_ids'], output: ['last_hidden_state'] }],
      output: [port('last_hidden_state', FLOAT, 'batch', 'tokens', DIMENSIONS)],
    }),
  };
}

function onAxis(axis: number, length: number): Float32Array {
  return new Float32Array(DIMENSIONS).fill(length, axis, axis + 1);
}

function wordPieceTokenizer(words: readonly string[]) {
  const unknown = [UNKNOWN, 0];
  return {
    added_tokens: [specialToken(UNKNOWN, 0)],
    normalizer: { type: 'BertNormalizer', clean_text: true, handle_chinese_chars: true, lowercase: true },
    pre_tokenizer: { type: 'BertPreTokenizer' },
    post_processor: { type: 'BertProcessing', cls: unknown, sep: unknown },
    decoder: { type: 'WordPiece', prefix: '##' },
    model: {
      type: 'WordPiece',
      unk_token: UNKNOWN,
      continuing_subword_prefix: '##',
      vocab: Object.fromEntries(words.map((word, id) => [word, id])),
    },
  };
}
