/*
 * Shapes recalled memories for the package and the panel, dropping those without content and
 * clipping the rest. Nothing is sorted here: the first ones win, so the best must come first.
 */
import type { ContextMemory } from '../../../common/types/ai/contextPackage';
import { ageLabels, recordTime } from './ages';
import { clipWithEllipsis } from './contextText';

const MEMORY_CHARS = 420;

export function memoryContextItems(memories: readonly ContextMemory[] = [], limit = 5): ContextMemory[] {
  return memories
    .filter((memory) => memory?.content)
    .slice(0, limit)
    .map((memory) => {
      // A memory without any time gets empty labels, where ageLabels alone would say 时间未知.
      const { id, content, category, memory_layer, score, vecScore, created_at, updated_at } = memory;
      return {
        ...{ id, category, memory_layer, score, vecScore, created_at, updated_at },
        content: clipWithEllipsis(content, MEMORY_CHARS),
        ...(recordTime(memory) ? ageLabels(memory) : { timeLabel: '', stalenessLabel: '' }),
      };
    });
}
