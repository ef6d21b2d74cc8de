import { errorMessage } from '../../../common/errorMessage';
import type { MemoryAddition, MemoryLayer, NewMemoryOptions } from '../../../common/types/ai/memory';
import type { MemoryDAO } from '../../dao/MemoryDAO';
import { enforceCapacity, insertMemory, type NewMemory } from './insertion';
import { explainExcess, resolveLayer, truncateContent } from './layers';
import type { MemoryContext } from './MemoryContext';
import { bigramSet, findRefusal, jaccard, normalizeText, saysAllOf } from './text';
import { similarityTo } from './vectors';

const DEDUP_VECTOR_MIN = 0.9;
const DEDUP_BIGRAM_MIN = 0.6;
const DEDUP_WINDOW = 300;

type FreeMemory = NewMemory & { readonly layer: MemoryLayer };

/** Refuses worthless text, folds duplicates and keeps the layer within its size. */
export async function addMemory(
  context: MemoryContext,
  userId: string,
  text: string,
  options: NewMemoryOptions,
): Promise<MemoryAddition> {
  const reason = findRefusal(text);
  if (reason) {
    context.counters.blocked++;
    return { success: false, blocked: true, reason };
  }
  const category = options.category || 'general';
  const layer = resolveLayer(category, options.memoryLayer);
  const source = options.source || String(options.metadata?.source || 'user_manual');
  const content = truncateContent(text.trim(), layer);
  const cut = explainExcess(text.trim(), layer) ? { cutTo: content.length } : {};
  const embedding = await context.embed(content);
  const memory = { userId, content, embedding, category, layer, source };
  return { ...context.dao.transact(() => store(context, memory, options)), ...cut };
}

function store(
  { dao, counters }: MemoryContext,
  memory: FreeMemory,
  options: NewMemoryOptions,
): MemoryAddition {
  const done = { success: true, embedding_dim: memory.embedding.vector.length } as const;
  const duplicate = findDuplicate(dao, memory);
  if (!duplicate) {
    enforceCapacity(dao, memory.userId, memory.layer);
    const id = insertMemory(dao, memory, options);
    counters.writes++;
    return { ...done, id };
  }
  counters.deduped++;
  if (duplicate.isExact) {
    dao.write.countAccess([duplicate.id]);
    return { ...done, id: duplicate.id, deduplicated: true };
  }
  const id = insertMemory(dao, memory, options);
  dao.write.setSupersededBy(duplicate.id, id);
  console.log('[Mem0] Superseded:', duplicate.id, '->', id);
  return { ...done, id, superseded: duplicate.id };
}

/**
 * Vector and wording alone would merge sentences of one pattern that state different facts, such as two birthdays. Words in
 * between may speak of somebody else, as in "我父母住在上海". Only what goes on behind the old text says more of the same.
 */
function findDuplicate(dao: MemoryDAO, { userId, layer, content, embedding }: FreeMemory) {
  try {
    const normalized = normalizeText(content);
    const bigrams = bigramSet(content);
    for (const row of dao.find.newestFree(userId, layer, DEDUP_WINDOW)) {
      if (!saysAllOf(content, row.content)) continue;
      // Of a text that is all emoji nothing is left to compare.
      const isExact = normalized ? normalizeText(row.content) === normalized : row.content === content;
      if (isExact) return { id: row.id, isExact };
      if (!normalized.startsWith(normalizeText(row.content))) continue;
      if (similarityTo(embedding, row) < DEDUP_VECTOR_MIN) continue;
      if (jaccard(bigrams, bigramSet(row.content)) >= DEDUP_BIGRAM_MIN) return { id: row.id, isExact };
    }
  } catch (error) {
    console.warn('[Mem0] Dedup check warning:', errorMessage(error));
  }
  return undefined;
}
