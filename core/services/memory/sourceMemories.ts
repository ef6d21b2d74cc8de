/*
 * Keeps the memories made from a source in step with it, by means of a source key. An upsert
 * refuses the text, leaves it, rewrites the row or inserts one, depending on what the key already
 * holds. The embedding is made before the transaction opens, so the transaction itself has nothing
 * to wait for. The two helpers list what is stored under a key prefix and patch metadata without
 * touching text or vector.
 */
import type { NewMemoryOptions } from '../../../common/types/ai/memory';
import type { MemoryDAO } from '../../dao/MemoryDAO';
import { enforceCapacity, insertMemory } from './insertion';
import { type Metadata, readMetadata } from './items';
import { resolveLayer, truncateContent } from './layers';
import type { MemoryContext } from './MemoryContext';
import { findRefusal } from './text';

type SourceWrite =
  | { readonly success: false; readonly blocked: true }
  | ({ readonly success: true; readonly id: number } & (
      | { readonly unchanged: true }
      | { readonly updated: true }
      | { readonly added: true }
    ));

export interface SourceMemory {
  readonly id: number;
  readonly metadata: Metadata;
  readonly updatedAt: number;
}

/** One memory for each note or todo, changed in place. Two similar notes stay two memories. */
export async function upsertSourceMemory(
  { dao, counters, embed }: MemoryContext,
  userId: string,
  text: string,
  options: NewMemoryOptions & { readonly sourceKey: string },
): Promise<SourceWrite> {
  const category = options.category || 'knowledge';
  const layer = resolveLayer(category, options.memoryLayer || 'artifact');
  const content = truncateContent(text.trim(), layer);
  // Comes before any write, so a refused text leaves the stored memory as it was.
  if (findRefusal(content)) return { success: false, blocked: true };

  const metadata = JSON.stringify(options.metadata ?? {});
  const [existing, ...extras] = dao.find.ofSource(userId, options.sourceKey);
  for (const { id } of extras) dao.write.delete(id);
  // Compares the trimmed and truncated text: a change beyond the cut counts as none and costs no
  // embedding, but the metadata is still renewed.
  if (existing?.content === content) {
    dao.write.setMetadata(existing.id, metadata);
    return { success: true, id: existing.id, unchanged: true };
  }

  const embedding = await embed(content);
  return dao.transact(() => {
    // Read again: the user may have deleted it while the vector was made.
    const [row] = dao.find.ofSource(userId, options.sourceKey);
    if (row) {
      // An existing row keeps its own category and layer; those from the options serve only for an
      // insert.
      dao.write.rewrite(row.id, {
        content,
        embedding,
        metadata,
        category: row.category,
        layer: row.memory_layer,
      });
      return { success: true, id: row.id, updated: true };
    }
    enforceCapacity(dao, userId, layer);
    const source = options.source || 'unknown';
    const id = insertMemory(dao, { userId, content, embedding, category, layer, source }, options);
    counters.writes++;
    return { success: true, id, added: true };
  });
}

export function getSourceIndex(dao: MemoryDAO, userId: string, prefix: string): Map<string, SourceMemory> {
  // Should two rows share a key, the later one in the query's order wins.
  return new Map(
    dao.find
      .withSourcePrefix(userId, prefix)
      .map((row) => [
        row.source_key,
        { id: row.id, metadata: readMetadata(row.metadata), updatedAt: row.updated_at },
      ]),
  );
}

export function mergeMemoryMetadata(dao: MemoryDAO, id: number, patch: Metadata): void {
  const row = dao.find.byId(id);
  // The merge is shallow: keys of the patch replace old ones, the rest stay. An unknown id changes
  // nothing.
  if (row) dao.write.setMetadata(id, JSON.stringify({ ...readMetadata(row.metadata), ...patch }));
}
