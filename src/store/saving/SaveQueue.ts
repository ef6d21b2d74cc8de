import { Errands } from '../../../common/Errands';
import type { PageNote } from '../../../common/types/notes/note';
import { debugLogger } from '../../utils/debugLogger';
import { expectSaved, isRefused } from './saveOutcome';

type NoteId = PageNote['id'];

/**
 * Runs the saves of all notes one after the other, in the order they were asked for. A save must not queue another one and
 * wait for it: it would wait for itself. Work without unsaved text behind it goes through `run`: a failure is its caller's
 * alone, and keeps no window open.
 */
export class SaveQueue extends Errands {
  /** The notes whose last save failed. */
  private readonly failed = new Set<NoteId>();

  constructor(
    private readonly isGone: (id: NoteId) => Promise<boolean> = async () => false,
    /** For each save that failed and may succeed later. */
    private readonly onFailure = () => {},
  ) {
    super();
  }

  /** Settles as the save does. `false`, `success: false` and `cancelled` are failures too. */
  add(id: NoteId, save: () => unknown): Promise<void> {
    return this.run(() => this.save(id, save));
  }

  hasFailed(id: NoteId): boolean {
    return this.failed.has(id);
  }

  /** Waits for every save, also for those added meanwhile, and fails as long as a note is not saved. */
  async flush(): Promise<void> {
    let seen: Promise<unknown>;
    do {
      seen = this.last;
      await seen;
      await this.forgetGoneNotes();
    } while (seen !== this.last);
    if (this.failed.size > 0) throw new Error('仍有笔记保存失败，请返回该笔记重试保存后再同步或退出');
  }

  private async save(id: NoteId, save: () => unknown): Promise<void> {
    debugLogger.debug(`[SaveQueue] 开始保存: ${id}`);
    try {
      expectSaved(await save());
    } catch (error) {
      console.error(`[SaveQueue] 保存失败: ${id}`, error);
      if (isRefused(error)) this.failed.delete(id);
      else {
        this.failed.add(id);
        this.onFailure();
      }
      throw error;
    }
    this.failed.delete(id);
    debugLogger.debug(`[SaveQueue] 保存成功: ${id}`);
  }

  /** A note may be deleted after its save has failed, here or elsewhere. Nobody could save it again. */
  private async forgetGoneNotes(): Promise<void> {
    for (const id of this.failed) {
      if (await this.isGone(id)) this.failed.delete(id);
    }
  }
}
