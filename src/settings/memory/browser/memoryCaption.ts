/*
 * Builds the small line under a memory from the parts that are known, such as "偏好 · 手动添加 ·
 * 2026/03/09 12:30 · 相关度 87%".
 */
import { format } from 'date-fns';
import type { MemoryItem } from '../../../../common/types/ai/memory';
import { layerLabel } from '../layers';

/** A row of the list, or a result of a search with its relevance. */
export type ShownMemory = MemoryItem & { readonly vecScore?: number };

const MEMORY_SOURCE_LABELS: Readonly<Record<string, string>> = {
  user_manual: '手动添加',
  ai_auto: '自动记忆',
  ai_extract: 'AI 保存',
  user_note: '来自笔记',
  user_todo: '来自待办',
  historical_analysis: '历史分析',
};

export function memoryCaption(memory: ShownMemory): string {
  const time = memory.updated_at || memory.created_at;
  // An unknown layer or source gives undefined and is filtered out with its separator. The score
  // is compared with undefined, so that 0 still shows as 0%.
  return [
    layerLabel(memory.memory_layer),
    MEMORY_SOURCE_LABELS[memory.source],
    time && format(time, 'yyyy/MM/dd HH:mm'),
    memory.vecScore !== undefined && `相关度 ${Math.round(memory.vecScore * 100)}%`,
  ]
    .filter(Boolean)
    .join(' · ');
}
