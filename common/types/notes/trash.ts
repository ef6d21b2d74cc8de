import type { StoredTime } from '../stored';

/** How long notes stay in the trash. */
export interface TrashPolicy {
  /** 0: for ever. */
  readonly days: TrashRetentionDays;
  /** The days count from here at the earliest, so a trash that had filled up before isn't emptied at once. */
  readonly since: StoredTime;
}

export type TrashRetentionDays = 0 | 7 | 14 | 30 | 60 | 90;

export interface TrashRetentionChange {
  readonly policy: TrashPolicy;
  /** How many notes were deleted for good at once. */
  readonly purged: number;
}

export interface EmptiedTrash {
  readonly count: number;
  /** Absent when the trash was empty. */
  readonly ids?: readonly number[];
}
