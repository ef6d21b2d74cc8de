import { compareLines } from './compareLines';
import type { States } from './states';

/**
 * Joins two changes of a text line by line. Where both have changed the same line it holds both, each whole, and what one
 * side has changed outlives its deletion by the other.
 */
export function joinTexts({ base = '', earlier, later }: States<string>): string {
  if (earlier === base || earlier === later) return later;
  if (later === base) return earlier;
  const lines = splitLines(base);
  const older = findChanges(lines, splitLines(earlier));
  const newer = findChanges(lines, splitLines(later));
  const joined = [joinAdditions(older.additions.get(0), newer.additions.get(0))];
  for (const [index, line] of lines.entries()) {
    joined.push(
      joinLine({ base: line, earlier: older.lines[index] ?? null, later: newer.lines[index] ?? null }),
      joinAdditions(older.additions.get(index + 1), newer.additions.get(index + 1)),
    );
  }
  return joined.flat().join('\n');
}

/** Whether both have made something else of the same line. */
export function changeSameLine({ base = '', earlier, later }: States<string>): boolean {
  const lines = splitLines(base);
  const [older, newer] = [earlier, later].map((text) => findChanges(lines, splitLines(text)).lines);
  return lines.some((line, index) => {
    const states = { base: line, earlier: older?.[index] ?? null, later: newer?.[index] ?? null };
    return joinLine(states).length > 1;
  });
}

/** What a side has made of each line: null where it is gone. Added lines go by the number of lines before them. */
interface Changes {
  readonly lines: readonly (string | null)[];
  readonly additions: ReadonlyMap<number, readonly string[]>;
}

/** An empty text has no line, or whoever writes the first one would have changed that. */
function splitLines(text: string): string[] {
  return text === '' ? [] : text.split('\n');
}

function findChanges(from: readonly string[], to: readonly string[]): Changes {
  const head = countShared(from, to);
  const tail = countShared(from.slice(head).reverse(), to.slice(head).reverse());
  const [before, after] = [from, to].map((lines) => lines.slice(head, lines.length - tail));
  const lines: (string | null)[] = [...from];
  const additions = new Map<number, readonly string[]>();
  for (const { start: place, length, content } of compareLines(before ?? [], after ?? [])) {
    const start = head + place;
    for (let index = 0; index < length; index += 1) lines[start + index] = content[index] ?? null;
    if (content.length > length) additions.set(start + length, content.slice(length));
  }
  return { lines, additions };
}

function countShared(first: readonly string[], second: readonly string[]): number {
  const end = first.findIndex((line, index) => line !== second[index]);
  return end < 0 ? first.length : end;
}

function joinLine({ base, earlier, later }: States<string | null>): string[] {
  const changed = [earlier, later].filter((line) => line !== base && line !== null) as string[];
  const [first, second] = changed;
  if (first === undefined) return earlier === null || later === null ? [] : [earlier];
  if (second === undefined || second === first) return [first];
  return joinTick(base ?? '', first, second) ?? changed;
}

const TASK = /^(\s*(?:[-*+]|\d+[.)]) \[)([ xX])(\] .*)$/;

/** A tick on one side and other words on the other are no two lines. */
function joinTick(...versions: [base: string, first: string, second: string]): string[] | null {
  const [base, first, second] = versions.map((line) => TASK.exec(line)?.slice(1));
  if (!base || !first || !second) return null;
  const [reworded, ticked] = second[2] === base[2] ? [first, second] : [second, first];
  if (ticked[2] !== base[2] || ticked[0] !== base[0]) return null;
  const mark = reworded[1] === base[1] ? ticked[1] : reworded[1];
  return [`${reworded[0]}${mark}${reworded[2]}`];
}

/** What both have added to the same place. Lines with which both begin or end are the same ones, unless all are blank. */
function joinAdditions(earlier: readonly string[] = [], later: readonly string[] = []): readonly string[] {
  const head = countShared(earlier, later);
  const rests = [earlier, later].map((lines) => lines.slice(head).reverse()) as [string[], string[]];
  const tail = countShared(...rests);
  const shared = [...earlier.slice(0, head), ...earlier.slice(earlier.length - tail)];
  if (shared.every((line) => line.trim() === '')) return [...earlier, ...later];
  return [...earlier.slice(0, earlier.length - tail), ...later.slice(head)];
}
