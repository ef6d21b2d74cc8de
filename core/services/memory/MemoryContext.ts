import type { MemoryDAO } from '../../dao/MemoryDAO';
import type { Embedding } from '../../dao/memories/rows';

/** Since the start of the process. */
export type Counters = Record<'searches' | 'hits' | 'writes' | 'blocked' | 'deduped', number>;

/** What the operations of a ready engine work with. */
export interface MemoryContext {
  readonly dao: MemoryDAO;
  readonly counters: Counters;
  embed(text: string): Promise<Embedding>;
}
