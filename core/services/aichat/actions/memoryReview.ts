/*
 * Looks up stored memories that resemble a new one and turns them into a review with a level, a
 * one-line summary and the candidates. reviewMemory guards and grades, findSimilar searches and
 * trims. Null means there is nothing to show.
 */
import { errorMessage } from '../../../../common/errorMessage';
import { MEMORY_USER_ID } from '../../../../common/memoryUser';
import type { MemoryCandidate, MemoryReview } from '../../../../common/types/ai/conversation';
import type { Mem0Service } from '../../memory/Mem0Service';

export const MEMORY_TOOLS: ReadonlySet<string> = new Set(['add_memory', 'update_memory']);

const LIKELY_DUPLICATE_SCORE = 0.72;
const CANDIDATE_CHARS = 180;

export type SearchableMemory = Pick<Mem0Service, 'isAvailable' | 'searchMemories'>;

/** The memories that resemble one to be stored, for its card to warn of. Never fails. */
export async function reviewMemory(
  content: string,
  memory: SearchableMemory | undefined,
): Promise<MemoryReview | null> {
  if (!content || !memory?.isAvailable()) return null;
  try {
    // Awaited inside the try, so a rejected search ends in the catch.
    const candidates = await findSimilar(content, memory);
    if (candidates.length === 0) return null;
    // One close match is enough: scores 0.4 and 0.72 give a warning, 0.4 and 0.71 only info.
    return candidates.some(({ score }) => score >= LIKELY_DUPLICATE_SCORE)
      ? { level: 'warning', summary: '发现相似记忆，请确认是更新旧记忆还是新增一条', candidates }
      : { level: 'info', summary: '找到可能相关的既有记忆', candidates };
  } catch (error) {
    return { level: 'info', summary: `相似记忆检查失败：${errorMessage(error)}`, candidates: [] };
  }
}

async function findSimilar(text: string, memory: SearchableMemory): Promise<MemoryCandidate[]> {
  const found = await memory.searchMemories(MEMORY_USER_ID, text, { limit: 3, touch: false });
  // Filtering follows the search, so fewer than three may remain. A missing score counts as 0 and
  // cannot cause a warning.
  return found
    .filter(({ content }) => content)
    .map(({ id, content, score, category, memory_layer }) => ({
      id,
      content: content.slice(0, CANDIDATE_CHARS),
      score: score ?? 0,
      category,
      memory_layer,
    }));
}
