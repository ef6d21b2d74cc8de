import { setImmediate as letOthersIn } from 'node:timers/promises';
import { errorMessage } from '../../../../common/errorMessage';
import type { MemoryIndexRun } from '../../../../common/types/ai/memory';
import { getInstance } from '../../../dao/DatabaseManager';
import type { RecentItems } from '../../../dao/memories/RecentItems';
import type { Mem0Service } from '../Mem0Service';
import type { SourceMemory } from '../sourceMemories';
import { findRefusal } from '../text';
import { hashOf, type IndexItem, parseDbTime } from './IndexItem';
import { noteItem } from './noteItem';
import { SourceShelf } from './SourceShelf';
import { type Summarizer, summarizeNote } from './summarizeNote';
import { todoItem } from './todoItem';

const DAYS_TO_ANALYZE = 90;
const KIND_NAMES = { note: '笔记', todo: '待办' } as const;

/**
 * The names are those of the run's result, so the counts can be spread into it as they are.
 */
type Outcome = 'memoryCount' | 'updatedCount' | 'skippedCount';

export interface IndexSurroundings {
  readonly memory: Mem0Service;
  readonly ai: Summarizer | undefined;
  readonly items: RecentItems;
  /** The program is ending. */
  readonly signal: AbortSignal;
}

/** One pass over the recent notes and todos, and the clean-up behind it. */
export class IndexRun {
  /**
   * Counts and errors add up for as long as the instance lives, so another run needs a new
   * instance.
   */
  private readonly counts: Record<Outcome, number> = { memoryCount: 0, updatedCount: 0, skippedCount: 0 };
  private readonly errors: string[] = [];

  constructor(
    private readonly around: IndexSurroundings,
    private readonly userId: string,
  ) {}

  async run(): Promise<MemoryIndexRun> {
    const { counts, errors, around } = this;
    try {
      await this.indexAll();
      await getInstance().whenWritable(() => undefined);
      await around.memory
        .cleanupMemories(this.userId)
        .catch((error) => console.warn('[Memory Index] 记忆清理失败（非致命）:', errorMessage(error)));
      // Reached only when the items have been gone through. A run cut short leaves the former time
      // standing; a rejected clean-up doesn't.
      around.memory.setSetting('index_last_run', Date.now());
    } catch (error) {
      if (!around.signal.aborted) console.error('[Memory Index] 索引失败:', error);
      // What was counted before the end is still reported.
      return { success: false, ...counts, errors: [...errors, errorMessage(error)] };
    }
    const { memoryCount: added, updatedCount: updated, skippedCount: skipped } = counts;
    if (added + updated + errors.length > 0) {
      console.log(`[Memory Index] 新增 ${added}，更新 ${updated}，未变化 ${skipped}，失败 ${errors.length}`);
    }
    // Success means that the run reached its end. Items that failed are listed in errors all the
    // same.
    return { success: true, ...counts, errors };
  }

  private async indexAll(): Promise<void> {
    const { memory, ai, items, signal } = this.around;
    const shelf = new SourceShelf(memory, this.userId);
    // Before the notes, whose summaries can take hours.
    for (const id of items.ids('todos', DAYS_TO_ANALYZE)) {
      // The item is read when its turn comes, not when the ids are listed. One that isn't found by
      // then is passed over by visit.
      const todo = items.todo(id);
      await this.visit(todo && todoItem(todo), shelf);
    }
    for (const id of items.ids('notes', DAYS_TO_ANALYZE)) {
      const note = items.note(id);
      // The summary is handed over as a function, so the language model isn't asked for notes that
      // index skips.
      await this.visit(note && noteItem(note, (text) => summarizeNote(text, ai, signal)), shelf);
    }
  }

  private async visit(item: IndexItem | undefined, shelf: SourceShelf): Promise<void> {
    const { signal } = this.around;
    if (item) {
      try {
        const outcome = await getInstance().whenWritable(() => this.index(item, shelf));
        this.counts[outcome]++;
      } catch (error) {
        // If the program is ending, the error belongs to the abort and not to this item: the run
        // stops here instead of noting a failure.
        signal.throwIfAborted();
        this.errors.push(`${item.kind} ${item.id}: ${errorMessage(error)}`);
        console.warn(`[Memory Index] ${KIND_NAMES[item.kind]}`, item.id, '索引失败:', errorMessage(error));
      }
    }
    // Skipped items may have nothing to wait for. Without this turn of the event loop a long row
    // of them could hold up timers and input.
    await letOthersIn();
    signal.throwIfAborted();
  }

  private async index(item: IndexItem, shelf: SourceShelf): Promise<Outcome> {
    const key = `${item.kind}:${item.id}`;
    const stored = shelf.get(key);
    // The order matters because isUpToDate can write metadata: it is not asked about trivial
    // items, but it is about settling ones, whose older memory can thus still be adopted.
    if (item.isTrivial || (stored && this.isUpToDate(stored, item)) || item.isSettling) return 'skippedCount';
    const { memory } = this.around;
    // Only for items without a memory, since the others already have their place. It comes before
    // toText, which may cost a call to the language model.
    if (!stored && (memory.isForgotten(item.words) || !shelf.admits(parseDbTime(item.updatedAt))))
      return 'skippedCount';
    const text = await item.toText();
    if (findRefusal(text)) return 'skippedCount';

    // Room is made only once there is a text to store, so an item skipped above evicts nothing.
    if (!shelf.get(key)) shelf.makeRoom();
    // Note 7 has the key "note:7", the source "user_note" and a note_id of 7 in its metadata.
    const source = `user_${item.kind}`;
    const metadata = {
      source,
      [`${item.kind}_id`]: item.id,
      ...item.metadata,
      created_at: item.createdAt,
      ...versionOf(item),
    };
    const options = { category: 'knowledge', memoryLayer: 'artifact', source, metadata } as const;
    const answer = await memory.upsertSourceMemory(this.userId, key, text, options);
    if ('added' in answer && memory.isForgotten(item.words)) {
      // The user has deleted the old one while this was made.
      memory.evictMemory(answer.id);
      return 'skippedCount';
    }
    // Putting it back also drops the shelf's cached excess, so the next new item is judged by a
    // fresh count.
    if (answer.success) shelf.put(key, { id: answer.id, metadata, updatedAt: Date.now() });
    if ('added' in answer) return 'memoryCount';
    return 'updated' in answer ? 'updatedCount' : 'skippedCount';
  }

  /** What the user has put in other words stays as long as the text. A memory from before there were hashes is adopted when its item is no newer, which saves its summary. */
  private isUpToDate(stored: SourceMemory, item: IndexItem): boolean {
    // Compares the words alone, not the whole item: a note that only got other tags keeps the
    // user's wording.
    if (stored.metadata.reworded_for === hashOf(item.words)) return true;
    if (stored.metadata.source_hash) return stored.metadata.source_hash === item.hash;
    if (parseDbTime(item.updatedAt) > stored.updatedAt) return false;
    // With the hash written, the comparison above decides from the next run on.
    this.around.memory.mergeMemoryMetadata(stored.id, versionOf(item));
    return true;
  }
}

/**
 * Read back in later runs: the hash by isUpToDate, the time by the shelf, which evicts the oldest
 * source first.
 */
function versionOf({ updatedAt, hash }: IndexItem) {
  return { source_updated_at: updatedAt, source_hash: hash };
}
