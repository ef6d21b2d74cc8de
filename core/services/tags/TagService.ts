import { EventEmitter } from 'node:events';
import { formatTags, parseTags } from '../../../common/parseTags';
import type { TagListOptions, TagRecord, TagStats, TagsInput } from '../../../common/types/notes/tag';
import type { AttemptAnswer, ResultEnvelope } from '../../../common/types/result';
import { validateTagName, validateTags } from '../../../common/validateTags';
import { TagDAO } from '../../dao/TagDAO';
import { attempt, attemptData } from '../attempt';

interface TagEvents {
  'tags-updated': [names: readonly string[]];
  'tags-decreased': [names: readonly string[]];
  'tags-cleaned': [deletedCount: number];
  'tags-recalculated': [updatedCount: number];
  'tag-deleted': [name: string];
}

/** The rules for the tags that notes and todos carry, and the library that lists and counts them. */
export class TagService extends EventEmitter<TagEvents> {
  static readonly parseTags = parseTags;
  static readonly formatTags = formatTags;
  /** The names as they are shown. */
  static readonly normalizeTags = parseTags;
  static readonly validateTagName = validateTagName;
  static readonly validateTags = validateTags;

  constructor(readonly tagDAO = new TagDAO()) {
    super();
  }

  /** Adds one use of each tag. Unlike the others, this and the next one throw. */
  async updateTagsUsage(tags: TagsInput): Promise<void> {
    this.changeUsage('更新标签使用次数', tags, (names) => {
      this.tagDAO.updateTagsUsage(names);
      this.emit('tags-updated', names);
    });
  }

  /** Takes one use of each tag away. */
  async decreaseTagsUsage(tags: TagsInput): Promise<void> {
    this.changeUsage('减少标签使用次数', tags, (names) => {
      this.tagDAO.decreaseTagsUsage(names);
      this.emit('tags-decreased', names);
    });
  }

  async getAllTags(options?: TagListOptions): Promise<ResultEnvelope<readonly TagRecord[]>> {
    return attemptData('获取标签列表', () => this.tagDAO.findAll(options));
  }

  /** Tags that are in use, most used first. */
  async getPopularTags(limit = 10): Promise<ResultEnvelope<readonly TagRecord[]>> {
    return attemptData('获取热门标签', () =>
      this.tagDAO.findAll({ limit }).filter((tag) => tag.usage_count > 0),
    );
  }

  /** A blank query finds the most used tags. */
  async searchTags(query: string, limit = 20): Promise<ResultEnvelope<readonly TagRecord[]>> {
    return attemptData('搜索标签', () => this.tagDAO.searchByName(query, limit));
  }

  /** The names that `searchTags` finds. */
  async getTagSuggestions(input: string, limit = 10): Promise<ResultEnvelope<readonly string[]>> {
    return attemptData('获取标签建议', () => this.tagDAO.searchByName(input, limit).map((tag) => tag.name));
  }

  async getTagStats(): Promise<ResultEnvelope<TagStats>> {
    return attemptData('获取标签统计', () => this.tagDAO.getStats());
  }

  async cleanupUnusedTags(): Promise<ResultEnvelope<{ readonly deletedCount: number }>> {
    return attempt('清理标签', () => {
      const deletedCount = this.tagDAO.cleanupUnusedTags();
      this.emit('tags-cleaned', deletedCount);
      return { success: true, data: { deletedCount } };
    });
  }

  /** Makes the library what the live notes say. */
  async recalculateTagUsage(): Promise<ResultEnvelope<{ readonly updatedCount: number }>> {
    return attempt('重新计算标签使用次数', () => {
      const updatedCount = this.tagDAO.recalculateTagUsage();
      this.emit('tags-recalculated', updatedCount);
      return { success: true, data: { updatedCount } };
    });
  }

  /** Notes and todos keep the name. */
  async deleteTag(name: string): Promise<AttemptAnswer<{ readonly deleted: boolean }>> {
    const check = validateTagName(name);
    if (!check.valid) return { success: false, error: check.error };
    return attempt('删除标签', () => {
      const deleted = this.tagDAO.deleteByName(check.tagName);
      if (deleted) this.emit('tag-deleted', check.tagName);
      return { success: deleted, data: { deleted } };
    });
  }

  private changeUsage(action: string, tags: TagsInput, change: (names: readonly string[]) => void): void {
    const names = parseTags(tags);
    if (names.length === 0) return;
    try {
      change(names);
    } catch (error) {
      console.error(`${action}失败:`, error);
      throw error;
    }
  }
}
