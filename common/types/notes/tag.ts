import type { StoredTime } from '../stored';

/** A tag of the library. Notes and todos carry their tags by name. */
export interface TagRecord {
  readonly id: number;
  readonly name: string;
  readonly color: string;
  readonly usage_count: number;
  readonly created_at: StoredTime;
  readonly updated_at: StoredTime;
}

/** The tags of a note or todo: a list of names, or the names joined by ",". */
export type TagsInput = string | readonly string[];

export type TagUsage = Pick<TagRecord, 'name' | 'usage_count'>;

export interface TagListOptions {
  readonly limit?: number;
  readonly orderBy?: 'usage_count' | 'name' | 'updated_at';
  readonly order?: 'ASC' | 'DESC';
}

export interface TagStats {
  readonly total: number;
  readonly used: number;
  readonly topUsed: readonly TagUsage[];
}
