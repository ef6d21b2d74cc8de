import { TagDAO } from '../../dao/TagDAO';

/** For writing many notes: counting all tags after each would take most of the time. Count them once, afterwards. */
export class UncountedTags extends TagDAO {
  override recalculateTagUsage(): number {
    return 0;
  }
}
