import { formatNumber } from './numberFormats';

export interface Level {
  readonly start: number;
  /** As `formatNumber` knows it, or "bullet" or "none". */
  readonly format: string;
  /** With "%1" for the number of the first level, and so on. */
  readonly text: string;
  /** "1.1" below "第一章": all of its numbers are digits, also in "1.01". */
  readonly isLegal?: boolean;
}

export interface CountedItem {
  readonly number: number;
  /** As the reader sees it, such as "第一条"; empty for a dot. */
  readonly label: string;
}

/** Counts the items of a list, and of the lists inside of them. */
export class LevelCounter {
  private readonly counts: (number | undefined)[] = [];

  /** By depth. */
  constructor(private readonly levels: ReadonlyMap<number, Level>) {}

  /** The next item at this depth gets the number. */
  startAt(depth: number, number: number): void {
    this.counts[depth] = number - 1;
  }

  next(depth: number): CountedItem {
    const number = (this.counts[depth] ?? this.startOf(depth) - 1) + 1;
    // The levels below start anew.
    this.counts.splice(depth + 1);
    this.counts[depth] = number;
    return { number, label: this.labelOf(depth) };
  }

  private startOf(depth: number): number {
    return this.levels.get(depth)?.start ?? 1;
  }

  private labelOf(depth: number): string {
    const level = this.levels.get(depth);
    if (!level || ['bullet', 'none'].includes(level.format)) return '';
    return level.text.replace(/%([1-9])/g, (_place, digit: string) => {
      const above = Number(digit) - 1;
      const ownFormat = this.levels.get(above)?.format ?? 'decimal';
      const format = level.isLegal && ownFormat !== 'decimalZero' ? 'decimal' : ownFormat;
      return formatNumber(this.counts[above] ?? this.startOf(above), format);
    });
  }
}

/** The lists of a note know only single numbers, and others refer to "第三条", "(b)" or "3.2". A sign such as "※" is none, either. */
export function isInWords(label: string): boolean {
  return /[\p{L}\p{No}]|\d\D+\d|^\D+$/u.test(label);
}
