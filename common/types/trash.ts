/** How long notes stay in the trash. */
export interface TrashPolicy {
  /** 0: for ever. */
  readonly days: TrashRetentionDays;
  /** Milliseconds since the epoch. The days count from here at the earliest. */
  readonly since: number;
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
