import type { Line } from '../pageLines';
import type { Band } from './bands';
import {
  findColumns,
  findPlaces,
  findUnder,
  isOverOther,
  join,
  liesOver,
  matchHeads,
  type Span,
} from './columns';
import { cutHeads, cutTight, mayBeCut } from './cutTight';

/** In heights: the most from one row to the next, and how much higher the letters of one may be than those of another. */
const FARTHEST = 4;
const HIGHER = 1.3;
/** In usual gaps: what lies further below belongs to something else. */
const APART = 2;
/** How many rows tell the usual gap. */
const TELLING = 20;

/** Bands whose parts stand in the same columns. */
export interface Run {
  readonly bands: readonly Band[];
  /** Those of the first band, which has the heads, and those of the others. */
  readonly heads: readonly (Span | undefined)[];
  readonly columns: readonly Span[];
}

/** The bands that could be the rows of one table, as their gaps suggest. */
export function findFollowing(bands: readonly Band[]): readonly Band[] {
  const end = bands.findIndex((band, index) => !follows(band, bands[index - 1]));
  const following = end < 0 ? bands : bands.slice(0, end);
  const usual = findRowGap(following.slice(0, TELLING));
  const apart = following.findIndex((band, index) => {
    const above = following[index - 1];
    return index > 2 && above && above.bottom - band.top > usual * APART;
  });
  return apart < 0 ? following : following.slice(0, apart);
}

function follows(band: Band, above?: Band): boolean {
  if (!above) return true;
  const [height, heightAbove] = [band, above].map(({ lines }) =>
    Math.max(...lines.map((line) => line.height)),
  );
  const [low = 0, high = 0] = [height, heightAbove].sort((a = 0, b = 0) => a - b);
  const gap = above.bottom - band.top;
  return high < low * HIGHER && gap > 0 && gap < high * FARTHEST;
}

/** Between the baselines of rows. With a first column, only those count in which it is filled. */
export function findRowGap(bands: readonly Band[], first?: Span): number {
  const gaps = bands.flatMap((band, index) => {
    const above = bands[index - 1];
    const isRow = band.parts.length > 1 && (!first || band.parts.some((part) => liesOver(part, first)));
    return above && isRow ? above.bottom - band.top : [];
  });
  return gaps.sort((a, b) => a - b)[Math.floor((gaps.length - 1) / 2)] ?? 0;
}

/** How far the bands keep to the columns of a full row, and of the heads in the first band. */
export function findRun([first, ...others]: readonly Band[], row: readonly Span[]): Run | null {
  if (!first) return null;
  const parts = cutHeads(first.parts, row);
  const matched = matchHeads(findColumns(parts), row);
  if (!matched) return null;
  const { bands, columns } = keepToColumns(others, findPlaces(matched));
  if (matched.some(({ head }, index) => head && isOverOther(head, index, columns))) return null;
  return { bands: [{ ...first, parts }, ...bands], heads: matched.map(({ head }) => head), columns };
}

export function keepToColumns(others: readonly Band[], places: readonly Span[]): Omit<Run, 'heads'> {
  const bands: Band[] = [];
  let columns = places;
  for (const [index, band] of others.entries()) {
    const fitting = fit(band, columns);
    if (!fitting && (index < 2 || !isOverSeveral(band, columns, others[index + 1]))) break;
    bands.push(fitting ?? band);
    if (fitting) columns = widen(columns, fitting.parts);
  }
  return { bands, columns };
}

function widen(columns: readonly Span[], parts: readonly Line[]): readonly Span[] {
  const wide = [...columns];
  for (const part of parts) {
    const [place = -1] = findUnder(part, columns);
    const column = wide[place];
    if (column) wide[place] = join([column, part]);
  }
  return wide;
}

/** Null where a part lies over several columns, or over none. */
export function fit(band: Band, columns: readonly Span[]): Band | null {
  const parts = band.parts.flatMap((part) => cutTight(part, columns));
  const isFitting = parts.every((part) => findUnder(part, columns).length === 1);
  return isFitting ? { ...band, parts } : null;
}

/**
 * A row whose cells go over several columns: a sum, or the name of the rows that follow. Beside other cells, a blank
 * between two columns may part two cells that touch.
 */
function isOverSeveral({ parts }: Band, columns: readonly Span[], next?: Band): boolean {
  const firsts = parts.map((part) => columns.findIndex((column) => liesOver(part, column)));
  const isParted = firsts.every((column, index) => column > (firsts[index - 1] ?? -1));
  const goesOn = next !== undefined && next.parts.length > 1 && fit(next, columns) !== null;
  if (!isParted || parts.length === 1) return isParted && goesOn;
  return !parts.some((part) => mayBeCut(part, columns)) && (goesOn || firsts.at(-1) === columns.length - 1);
}
