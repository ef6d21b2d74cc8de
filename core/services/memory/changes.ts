/*
 * Rewrites, replaces, hides and restores memories that already exist. A replaced row stays, marked
 * with the id of its successor, and a hidden one is marked with `SOFT_DELETED`; `revertChanges`
 * undoes both by clearing the mark. `updateMemory` keeps no earlier version, so nothing here can
 * undo it. Embedding is awaited outside the transaction, whose callback runs synchronously.
 */
import type { MemoryChange } from '../../../common/types/ai/conversation';
import type { MemoryUpdate, NewMemoryOptions } from '../../../common/types/ai/memory';
import type { MemoryDAO } from '../../dao/MemoryDAO';
import { SOFT_DELETED } from '../../dao/memories/rows';
import { hashOf } from './indexer/IndexItem';
import { insertMemory } from './insertion';
import { readMetadata } from './items';
import { explainExcess, resolveLayer, truncateContent } from './layers';
import type { MemoryContext } from './MemoryContext';

export type UndoableChange = Pick<MemoryChange, 'op' | 'id' | 'previousId'>;

/** In place, and for good. */
export async function updateMemory(
  { dao, embed }: MemoryContext,
  id: number,
  text: string,
  options: NewMemoryOptions,
): Promise<MemoryUpdate> {
  const row = dao.find.byId(id);
  if (!row) return { success: false, updated: false };
  const category = options.category || row.category;
  const layer = resolveLayer(category, options.memoryLayer || row.memory_layer);
  const words = dao.items.wordsBehind(row.source_key);
  const known = { ...readMetadata(row.metadata), ...(words && { reworded_for: hashOf(words) }) };
  // Metadata from the caller replaces the old entirely, including `reworded_for`.
  const metadata = JSON.stringify(options.metadata ?? known);
  const excess = explainExcess(text, layer);
  // Text that is too long is refused before the costly embedding, whereas `supersedeMemory` cuts
  // it.
  if (excess) return { success: false, updated: false, error: excess };
  const embedding = await embed(text);
  // `updated` is false if the row vanished during the embedding, although `success` is true.
  return {
    success: true,
    id,
    updated: dao.write.rewrite(id, { content: text, embedding, metadata, category, layer }) > 0,
  };
}

export async function supersedeMemory(
  { dao, embed }: MemoryContext,
  userId: string,
  oldId: number,
  text: string,
  options: NewMemoryOptions,
): Promise<{ readonly id: number; readonly previousContent: string } | null> {
  const before = dao.find.activeById(oldId);
  if (!before) return null;
  const content = truncateContent(text.trim(), before.memory_layer);
  const embedding = await embed(content);
  return dao.transact(() => {
    // Somebody else may have replaced or deleted it while the vector was made.
    const old = dao.find.activeById(oldId);
    if (!old) return null;
    const place = { userId, category: old.category, layer: old.memory_layer };
    const id = insertMemory(
      dao,
      { ...place, content, embedding, source: options.source || 'ai_auto' },
      options,
    );
    // The mark needs the new id, so the insertion comes first; the transaction keeps both or
    // neither.
    dao.write.setSupersededBy(oldId, id);
    return { id, previousContent: old.content };
  });
}

export function softDeleteMemory(dao: MemoryDAO, id: number): { readonly previousContent: string } | null {
  const row = dao.find.activeById(id);
  if (!row) return null;
  dao.write.setSupersededBy(id, SOFT_DELETED);
  return { previousContent: row.content };
}

/** The last change first, so that a chain of versions ends at its beginning. All or nothing. */
export function revertChanges(dao: MemoryDAO, changes: readonly UndoableChange[]): number {
  // Take 1 replaced by 2, then 2 by 3. Backwards, 2 returns and 3 goes, then 1 returns and 2 goes.
  // Forwards, 2 would be deleted first and 3 would remain beside 1.
  return dao.transact(() => changes.reduceRight((count, change) => count + revert(dao, change), 0));
}

function revert({ write }: MemoryDAO, { op, id, previousId }: UndoableChange): number {
  if (op === 'add') return write.delete(id);
  if (op === 'delete') return write.setSupersededBy(id, null);
  if (op !== 'update' || previousId === undefined) return 0;
  const restored = write.setSupersededBy(previousId, null);
  // When the old version has been cleaned up, the new one is all that is left.
  if (restored > 0) write.delete(id);
  return restored;
}
