import { isRecord } from '../../common/isRecord';

/** What a model, an MCP client, a widget or a plugin sent under its names: anything may stand there. */
type GivenValues = Readonly<Record<string, unknown>>;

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
export function itemsOf(value: unknown): GivenValues[] {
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
