/** A yes or no as the database keeps it. */
export type StoredFlag = 0 | 1;

/** A flag as callers have it: a row's own 0 or 1 will do. */
export type FlagInput = boolean | StoredFlag;

/** UTC, "YYYY-MM-DD HH:MM:SS". */
export type StoredTime = string;

/** A date on the user's own calendar, "YYYY-MM-DD". */
export type LocalDay = string;

/** Where a list stands in its whole. Pages count from 1. */
export interface Pagination {
  readonly page: number;
  readonly limit: number;
  readonly total: number;
  readonly totalPages: number;
}
