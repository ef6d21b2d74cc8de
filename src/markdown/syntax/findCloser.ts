import type { StateInline } from 'markdown-it';

const marksOfTexts = new WeakMap<StateInline, Map<string, readonly number[]>>();

/**
 * Where the next closing mark begins, at the position or behind it; -1 without one. Each text is searched once for each
 * kind of mark, so that openers which nobody closes don't read on to its end one by one.
 */
export function findCloser(state: StateInline, mark: string, from: number): number {
  let marks = marksOfTexts.get(state);
  if (!marks) {
    marks = new Map();
    marksOfTexts.set(state, marks);
  }
  let positions = marks.get(mark);
  if (!positions) {
    positions = findAll(state.src, mark);
    marks.set(mark, positions);
  }
  const closer = firstFrom(positions, from);
  return closer !== undefined && closer + mark.length <= state.posMax ? closer : -1;
}

function findAll(text: string, mark: string): readonly number[] {
  const positions: number[] = [];
  for (let at = text.indexOf(mark); at >= 0; at = text.indexOf(mark, at + 1)) positions.push(at);
  return positions;
}

/** The first of the ascending numbers that isn't below the limit. */
function firstFrom(numbers: readonly number[], limit: number): number | undefined {
  let low = 0;
  let high = numbers.length;
  while (low < high) {
    const middle = (low + high) >> 1;
    if ((numbers[middle] ?? 0) < limit) low = middle + 1;
    else high = middle;
  }
  return numbers[low];
}
