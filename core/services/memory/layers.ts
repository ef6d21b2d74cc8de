import { startOfText } from '../../../common/cutText';
import type { MemoryLayer } from '../../../common/types/ai/memory';

interface LayerConfig {
  /** Active memories of one user. */
  readonly maxCount: number;
  readonly maxContentLen: number;
  readonly ttlDays: number | null;
  readonly importance: number;
}

export const MEMORY_LAYERS: Readonly<Record<MemoryLayer, LayerConfig>> = {
  profile: { maxCount: 50, maxContentLen: 500, ttlDays: null, importance: 1 },
  semantic: { maxCount: 1000, maxContentLen: 1000, ttlDays: null, importance: 0.8 },
  episodic: { maxCount: 300, maxContentLen: 500, ttlDays: 180, importance: 0.6 },
  artifact: { maxCount: 2000, maxContentLen: 1000, ttlDays: 365, importance: 0.7 },
};

export const DEFAULT_LAYER = 'semantic';
const DOTS = '...';

const CATEGORY_TO_LAYER = new Map<unknown, MemoryLayer>([
  ['preference', 'profile'],
  ['fact', 'profile'],
  ['habit', 'profile'],
  ['knowledge', 'artifact'],
  ['note_taking', 'artifact'],
  ['task_planning', 'episodic'],
]);

export function isLayer(name: unknown): name is MemoryLayer {
  return typeof name === 'string' && Object.hasOwn(MEMORY_LAYERS, name);
}

/** Plugins and old rows may name layers that do not exist. */
export function getLayerConfig(layer: unknown): LayerConfig {
  return MEMORY_LAYERS[isLayer(layer) ? layer : DEFAULT_LAYER];
}

export function resolveLayer(category: string | null, named: unknown): MemoryLayer {
  return isLayer(named) ? named : (CATEGORY_TO_LAYER.get(category) ?? DEFAULT_LAYER);
}

export function truncateContent(content: string, layer: unknown): string {
  return cutWithDots(content, getLayerConfig(layer).maxContentLen);
}

/** Why a text doesn't fit into one memory, if it doesn't. One that was cut and got its dots does. */
export function explainExcess({ length }: string, layer: unknown): string | undefined {
  const { maxContentLen } = getLayerConfig(layer);
  if (length <= maxContentLen + DOTS.length) return undefined;
  return `一条这样的记忆最多 ${maxContentLen} 个字，现在有 ${length} 个，请缩短，或分成几条`;
}

/** An emoji at the cut goes whole: half of one would not come back from the database as it went in. */
export function cutWithDots(text: string, max: number): string {
  return text.length > max ? `${startOfText(text, max)}${DOTS}` : text;
}
