import { errorMessage } from '../../common/errorMessage';
import { TagDAO } from './TagDAO';

/** For work that may write thousands of notes. Counting all tags after each would take most of the time. */
export class PostponedTags extends TagDAO {
  private isPostponed = false;
  private isDue = false;

  override recalculateTagUsage(): number {
    this.isDue = this.isPostponed;
    return this.isPostponed ? 0 : super.recalculateTagUsage();
  }

  /** Counts once at the end, also after a failure, if the work has changed tags. */
  async countAfter<Result>(work: () => Promise<Result>): Promise<Result> {
    this.isPostponed = true;
    try {
      return await work();
    } finally {
      this.isPostponed = false;
      try {
        if (this.isDue) this.recalculateTagUsage();
      } catch (error) {
        // The notes are stored all the same, and the next count mends it.
        console.warn('重算标签使用次数失败:', errorMessage(error));
      }
    }
  }
}
