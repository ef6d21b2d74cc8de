import { LEGACY_MODEL } from '../../../dao/memories/rows';

interface ModelFacts {
  readonly label: string;
  readonly description: string;
  /** The program gets it by itself. */
  readonly bundled: boolean;
  readonly sizeMB: number;
  /** A cosine up to this is noise. */
  readonly vecFloor: number;
  /** The same for a question or a memory in Chinese, where it differs. */
  readonly cjkFloor?: number;
  /** Whether it tells Chinese sentences apart. */
  readonly cjkReliable: boolean;
}

export const EMBEDDING_MODELS: ReadonlyMap<string, ModelFacts> = new Map([
  [
    LEGACY_MODEL,
    {
      label: '基础模型',
      description: '适合英文',
      bundled: true,
      sizeMB: 23,
      vecFloor: 0.25,
      cjkFloor: 0.5,
      cjkReliable: false,
    },
  ],
  [
    'Xenova/paraphrase-multilingual-MiniLM-L12-v2',
    {
      label: '多语言模型',
      description: '中文推荐',
      bundled: false,
      sizeMB: 130,
      vecFloor: 0.3,
      cjkReliable: true,
    },
  ],
]);
