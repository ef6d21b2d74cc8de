/*
 * Turns database rows into the memories that callers get, filling in defaults for missing values.
 * The listed form builds on the plain one, so a change to toItem reaches both.
 */
import { isRecord } from '../../../common/isRecord';
import type { ListedMemory, MemoryItem } from '../../../common/types/ai/memory';
import type { MemoryRow } from '../../dao/memories/rows';
import { jsonOrNothing } from '../../utils/jsonOrNothing';
import { DEFAULT_LAYER } from './layers';

export type Metadata = MemoryItem['metadata'];

export function readMetadata(text: string | null): Metadata {
  // Null is read as an empty object, and so is JSON that holds something else, such as a number.
  const metadata = jsonOrNothing(text ?? '{}');
  return isRecord(metadata) ? metadata : {};
}

/**
 * An empty layer name also gets the default, whereas category and source are replaced only when
 * null.
 */
export function toItem(row: MemoryRow): MemoryItem {
  return {
    id: row.id,
    content: row.content,
    metadata: readMetadata(row.metadata),
    category: row.category ?? 'general',
    memory_layer: row.memory_layer || DEFAULT_LAYER,
    source: row.source ?? 'unknown',
    source_key: row.source_key,
    created_at: row.created_at,
    updated_at: row.updated_at,
  };
}

export function toListed(row: MemoryRow): ListedMemory {
  return { ...toItem(row), memory_type: row.memory_type || 'knowledge', access_count: row.access_count ?? 0 };
}
