/*
 * Evaluates a widget's query in memory: records pass the where conditions, are sorted if a field
 * is named, and are then cut by offset and limit. Filtering and sorting read fields through the
 * same guarded reader and share one comparison, so bounds follow the same order across kinds as
 * orderBy. Odd input gives a narrower or empty result here rather than an error.
 */
import { fieldsOf, isRecord } from '../../../../common/isRecord';
import type { WidgetRecord } from '../../../../common/types/widgets/widget';
import { numberOf, textOf } from '../../../utils/givenValues';
import type { Params } from './types';

/** Values of different kinds stand in this order; lists and objects follow, and are all equal. */
const KINDS = ['number', 'string', 'boolean'];

const BOUNDS = Object.entries({
  lt: (order: number) => order < 0,
  lte: (order: number) => order <= 0,
  gt: (order: number) => order > 0,
  gte: (order: number) => order >= 0,
});

/** Filters, sorts and cuts a collection as a widget asks. */
export function queryRecords(records: readonly WidgetRecord[], query: Params): WidgetRecord[] {
  const conditions = Object.entries(fieldsOf(query.where));
  const found = records.filter((record) =>
    conditions.every(([field, condition]) => matches(readField(record, field), condition)),
  );
  // Sorting in place is fine because filter has made a new array; the caller's records keep their
  // order.
  if (query.orderBy) found.sort(byField(textOf(query.orderBy), query.desc ? -1 : 1));

  // Without the floor at 0, an offset of -1 would make slice count from the end.
  const rest = found.slice(Math.max(0, numberOf(query.offset) ?? 0));
  // A limit of 0 or none at all means no limit, while -1 and 'many' both end up as 0 here and give
  // an empty list.
  return query.limit ? rest.slice(0, Math.max(0, Number(query.limit) || 0)) : rest;
}

function readField(record: WidgetRecord, field: string): unknown {
  // An inherited name such as constructor counts as a missing field, not as a function to compare
  // with.
  return Object.hasOwn(record, field) ? record[field] : undefined;
}

function matches(value: unknown, condition: unknown): boolean {
  if (!isRecord(condition)) return value === condition;
  // The first operator found decides alone, in before ne before the rest: { ne: 5, gt: 100 } also
  // finds 2, as gt is never looked at.
  if ('in' in condition) return Array.isArray(condition.in) && condition.in.includes(value);
  if ('ne' in condition) return value !== condition.ne;
  // A bound that is not given is skipped, but a missing value fails any bound that is given. An
  // empty condition therefore matches everything.
  const isWithinBounds = BOUNDS.every(
    ([name, holds]) =>
      isMissing(condition[name]) || (!isMissing(value) && holds(compare(value, condition[name]))),
  );
  if (!isWithinBounds || isMissing(condition.contains)) return isWithinBounds;
  return textOf(value).toLowerCase().includes(textOf(condition.contains).toLowerCase());
}

/** Records without the field come last in both directions. */
function byField(field: string, direction: 1 | -1) {
  return (first: WidgetRecord, second: WidgetRecord): number => {
    const [a, b] = [readField(first, field), readField(second, field)];
    if (isMissing(a) || isMissing(b)) return Number(isMissing(a)) - Number(isMissing(b));
    return direction * compare(a, b);
  };
}

/**
 * Strings compare by code unit, other values by kind first and then as numbers. 'B' against 5
 * gives 1 - 0 = 1, so a string lies above every number, also for gt. Two objects give 0.
 */
function compare(a: unknown, b: unknown): number {
  if (typeof a === 'string' && typeof b === 'string') return Number(a > b) - Number(a < b);
  const [kindOfA, kindOfB] = [rankKind(a), rankKind(b)];
  return kindOfA !== kindOfB || kindOfA === KINDS.length ? kindOfA - kindOfB : Number(a) - Number(b);
}

function rankKind(value: unknown): number {
  const rank = KINDS.indexOf(typeof value);
  return rank === -1 ? KINDS.length : rank;
}

function isMissing(value: unknown): boolean {
  return value === undefined || value === null;
}
