import { test } from 'vitest';

export interface Comparison {
  readonly unit: string;
  /** How often each side is measured, in turn. The middle values count. */
  readonly rounds: number;
  /** Puts in place what the rounds share. */
  prepare(): Promise<{
    readonly program: Side;
    /** The same work without the program. */
    readonly baseline: Side;
  }>;
}

interface Side {
  readonly name: string;
  measure(): Promise<number>;
}

/** Measures and prints. Nothing fails because it is slow. */
export function compare(title: string, { unit, rounds, prepare }: Comparison): void {
  test(title, async () => {
    const { program, baseline } = await prepare();
    const ours: number[] = [];
    const theirs: number[] = [];
    for (let round = 0; round < rounds; round++) {
      ours.push(await program.measure());
      theirs.push(await baseline.measure());
    }

    const ratio = (findMiddle(ours) / findMiddle(theirs)).toFixed(2);
    const show = (values: readonly number[]) => Math.round(findMiddle(values)).toLocaleString('en');
    console.log(
      `${title}: ${ratio} times the baseline\n` +
        `  ${program.name} ${show(ours)}, ${baseline.name} ${show(theirs)} ${unit}`,
    );
  });
}

function findMiddle(values: readonly number[]): number {
  return values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)] ?? Number.NaN;
}
