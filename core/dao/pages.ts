/*
 * Computes how many pages a list fills: 101 rows at 50 a page give 3, none give 0.
 */
import type { Pagination } from '../../common/types/stored';

export interface PageOptions {
  /** From 1. */
  readonly page?: number;
  readonly limit?: number;
}

export function toPagination(page: number, limit: number, total: number): Pagination {
  return { page, limit, total, totalPages: Math.ceil(total / limit) };
}
