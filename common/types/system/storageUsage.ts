type StorageCategory = 'database' | 'images' | 'audio' | 'plugins' | 'sync' | 'appFiles' | 'other';

/** The room that the user's data takes, in bytes. */
export interface StorageUsage {
  readonly userDataPath: string;
  readonly totalBytes: number;
  /** Null when the file system does not tell. */
  readonly diskTotalBytes: number | null;
  readonly diskAvailableBytes: number | null;
  /** Share of the whole disk, from 0 to 1. */
  readonly usageRatio: number | null;
  readonly categories: readonly {
    readonly id: StorageCategory;
    readonly label: string;
    readonly sizeBytes: number;
  }[];
  /** Milliseconds since the epoch. */
  readonly updatedAt: number;
}
