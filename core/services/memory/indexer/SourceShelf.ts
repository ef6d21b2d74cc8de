import type { Mem0Service } from '../Mem0Service';
import type { SourceMemory } from '../sourceMemories';
import { parseDbTime } from './IndexItem';

/**
 * The memories of notes and todos during one run. In a full layer the newest items keep their places: by the general
 * rule each run would evict what it has just indexed, and the next one would summarise it all again.
 */
export class SourceShelf {
  private readonly memories = new Map<string, SourceMemory & { readonly sourceTime: number }>();
  /** The oldest source first. Made when needed. */
  private byAge?: { readonly key: string; readonly id: number; readonly sourceTime: number }[];
  private excess?: number;

  constructor(
    private readonly memory: Mem0Service,
    private readonly userId: string,
  ) {
    for (const prefix of ['note:', 'todo:']) {
      for (const [key, stored] of memory.getSourceIndex(userId, prefix)) this.put(key, stored);
    }
  }

  get(key: string): SourceMemory | undefined {
    return this.memories.get(key);
  }

  put(key: string, stored: SourceMemory): void {
    this.memories.set(key, { ...stored, sourceTime: parseDbTime(stored.metadata.source_updated_at) });
    this.byAge = undefined;
    this.excess = undefined;
  }

  /** Whether an item of this age without a memory would get one. */
  admits(sourceTime: number): boolean {
    this.excess ??= this.memory.countExcessArtifacts(this.userId);
    const [oldest] = this.findOldest(Math.min(1, this.excess));
    return !oldest || sourceTime > oldest.sourceTime;
  }

  makeRoom(): void {
    for (const { key, id } of this.findOldest(this.memory.countExcessArtifacts(this.userId))) {
      this.memory.evictMemory(id);
      this.memories.delete(key);
      this.byAge = undefined;
    }
    this.excess = undefined;
  }

  private findOldest(count: number) {
    if (count === 0) return [];
    this.byAge ??= [...this.memories]
      .map(([key, { id, sourceTime }]) => ({ key, id, sourceTime }))
      .sort((a, b) => a.sourceTime - b.sourceTime);
    return this.byAge.slice(0, count);
  }
}
