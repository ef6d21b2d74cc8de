import { test } from 'vitest';

interface Comparison {
  readonly unit: string;
  /** How often each side is measured, in turn. The middle values count. */
  readonly rounds: number;
  /** The ratio that the program is meant to keep to. */
  readonly limit?: number;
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

interface Ratio extends Pick<Comparison, 'unit' | 'limit'> {
  readonly program: Figure;
  readonly baseline: Figure;
}

interface Figure {
  readonly name: string;
  readonly value: number;
}

/** Measures and prints. Nothing fails because it is slow. */
export function compare(title: string, { unit, rounds, limit, prepare }: Comparison): void {
  test(title, async () => {
    const { program, baseline } = await prepare();
    const ours: number[] = [];
    const theirs: number[] = [];
    for (let round = 0; round < rounds; round++) {
      ours.push(await program.measure());
      theirs.push(await baseline.measure());
    }

    const read = ({ name }: Side, values: readonly number[]) => ({ name, value: findMiddle(values) });
    printRatio(title, { unit, limit, program: read(program, ours), baseline: read(baseline, theirs) });
  });
}

/** For two figures that come from one and the same run. */
export function printRatio(title: string, { unit, limit, program, baseline }: Ratio): void {
  const ratio = (program.value / baseline.value).toLocaleString('en', { maximumSignificantDigits: 3 });
  const show = ({ name, value }: Figure) => `${name} ${Math.round(value).toLocaleString('en')}`;
  const aim = limit === undefined ? '' : ` (at most ${limit})`;
  print(`${title}: ${ratio} times the baseline${aim}\n  ${show(program)}, ${show(baseline)} ${unit}`);
}

/** Past the console, which the runner keeps quiet. */
export function print(text: string): void {
  process.stdout.write(`${text}\n`);
}

function findMiddle(values: readonly number[]): number {
  return values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)] ?? Number.NaN;
}
