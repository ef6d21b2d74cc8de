import { isRecord } from '../../../../common/isRecord';
import type { ToolArguments } from '../../../../common/types/ai/conversation';

/** The lists whose items are arguments themselves. In a canvas or in a widget's records, null is content. */
const LISTS_OF_ARGUMENTS = new Set(['edits', 'todos', 'subtasks']);

/** Models write null for what they mean to leave out. Taken as a value, it would erase a note. */
export function withoutNulls(args: ToolArguments): ToolArguments {
  const given = Object.entries(args).filter(([, value]) => value !== null && value !== undefined);
  return Object.fromEntries(
    given.map(([name, value]) => [
      name,
      LISTS_OF_ARGUMENTS.has(name) && Array.isArray(value)
        ? value.map((item) => (isRecord(item) ? withoutNulls(item) : item))
        : value,
    ]),
  );
}

/** Empty when absent. A list, as models send for tags, is joined by commas. */
export function textOf(value: unknown): string {
  if (Array.isArray(value)) return value.map(textOf).join(',');
  return isRecord(value) ? JSON.stringify(value) : String(value ?? '');
}

/** For fields where absence means "leave it as it is". */
export function textIfGiven(value: unknown): string | undefined {
  return value === undefined ? undefined : textOf(value);
}

/** From a number, or from a text that reads as one. */
export function numberOf(value: unknown): number | undefined {
  const number = typeof value === 'string' && value.trim() !== '' ? Number(value) : value;
  return typeof number === 'number' && Number.isFinite(number) ? number : undefined;
}

interface Bounds {
  /** Also stands in for 0. */
  readonly fallback: number;
  readonly min?: number;
  readonly max?: number;
}

/** A count or a position: rounded down and held within its bounds. */
export function wholeNumber(value: unknown, { fallback, min = 1, max = 2 ** 31 }: Bounds): number {
  return Math.min(max, Math.max(min, Math.floor(numberOf(value) || fallback)));
}

/** The items of a list. What is no object has no fields, and what is no list has no items. */
export function itemsOf(value: unknown): ToolArguments[] {
  return Array.isArray(value) ? value.map((item) => (isRecord(item) ? item : {})) : [];
}

/** Looks a record up by an id that a model wrote. */
export function findByGivenId<Found>(
  store: { findById(id: number): Found | null },
  given: unknown,
): Found | null {
  const id = numberOf(given);
  return id === undefined ? null : store.findById(id);
}
