import type { Line } from '../pageLines';
import { cutAtGaps } from './cutAtGaps';

/** In heights: the most that a row can reach down, and how exactly words stand on one line. */
const HIGHEST_ROW = 11;
const EXACT = 0.15;
/** In heights: a cell of one line often stands in the middle beside one of two, and the next row at least this far below. */
const LEAST_DOWN = 0.8;

/** Lines that stand beside each other. A cell of several lines is drawn whole before the next one begins. */
export interface Band {
  readonly lines: readonly Line[];
  /** What stands apart in these lines: words of a sentence that is stretched, or cells. */
  readonly parts: readonly Line[];
  /** The baselines of the first and of the last line. */
  readonly top: number;
  readonly bottom: number;
}

export function findBands(lines: readonly Line[]): Band[] {
  const flows: Band[][] = [];
  for (const line of lines) {
    const own = { lines: [line], parts: cutAtGaps(line), top: line.y, bottom: line.y };
    const flow = flows.at(-1) ?? [];
    const isAbove = (y: number) => y >= line.y + line.height * LEAST_DOWN;
    const first = flow.findLastIndex(({ bottom }) => isAbove(bottom)) + 1;
    const beside = flow.slice(first);
    const start = goesOnBeside(flow[first - 1], beside, line) ? first - 1 : first;
    const rowAbove = own.parts.length > 1 && findRow(flow.slice(start), isAbove);
    if (rowAbove) {
      flow.splice(start, flow.length, rowAbove, own);
      continue;
    }
    const whole = joinBands([...beside, own]);
    // Further up, or beside several rows, another column of the page begins.
    const isBeside =
      whole.top - whole.bottom < line.height * HIGHEST_ROW &&
      beside.filter((band) => band.lines.some(({ hasCells }) => hasCells)).length < 2;
    if (flows.length > 0 && isBeside) flow.splice(first, flow.length, whole);
    else flows.push([own]);
  }
  return flows.reduce(withLateCells, []);
}

/** A cell can reach over several rows, which are drawn around it. It belongs to the first of them. */
function findRow(bands: readonly Band[], isAbove: (y: number) => boolean): Band | undefined {
  const row = bands[0]?.lines.findLast((line) => isAbove(line.y) && cutAtGaps(line).length > 1);
  return row && { ...joinBands(bands), bottom: row.y };
}

function isOver(one: Line, other: Line): boolean {
  return one.x < other.endX && other.x < one.endX;
}

/** Whether the last cell of a row goes on below it, to the right of the next row. */
function goesOnBeside(row: Band | undefined, beside: readonly Band[], { endX }: Line): boolean {
  const [cell, next] = [row?.parts.at(-1), beside[0]?.parts[0]];
  return (
    Boolean(cell && next && isOver(cell, next)) &&
    beside.every(({ parts }) => parts.every(({ x }) => x > endX))
  );
}

function joinBands(bands: readonly Band[]): Band {
  return {
    lines: bands.flatMap(({ lines }) => lines),
    parts: bands.flatMap(({ parts }) => parts),
    top: Math.max(...bands.map(({ top }) => top)),
    bottom: Math.min(...bands.map(({ bottom }) => bottom)),
  };
}

/** Some spreadsheets draw all cells that need two fonts after the others. Each goes back to its row. */
function withLateCells(bands: Band[], flow: readonly Band[]): Band[] {
  const hosts = flow.map((late) => bands.findIndex((band) => hasRoomFor(late, band)));
  if (hosts.includes(-1)) return [...bands, ...flow];
  const whole = [...bands];
  for (const [index, late] of flow.entries()) {
    const host = hosts[index] ?? 0;
    const joined = joinBands([...whole.slice(host, host + 1), late]);
    whole[host] = { ...joined, parts: joined.parts.toSorted((one, other) => one.x - other.x) };
  }
  return whole;
}

function hasRoomFor(late: Band, { parts, top, bottom }: Band): boolean {
  const slack = (late.parts[0]?.height ?? 0) * EXACT;
  const isRow = parts.length > 1;
  const isLevel = Math.abs(late.top - top) < slack && Math.abs(late.bottom - bottom) < slack;
  return (
    isRow &&
    isLevel &&
    late.parts.every(({ x, endX }) => parts.every((part) => part.endX < x || part.x > endX))
  );
}
