import { type JoinedLine, joinContents } from './joinContents';
import type { Content, Line, Name } from './line';

/** The old lines that stay: those of both sides, and what one has changed of those that the other has deleted. */
export function keepLines(base: readonly Line[], older: Side, newer: Side): Map<Name, JoinedLine> {
  const kept = new Map<Name, JoinedLine>();
  for (const { id, content, part } of base) {
    const [one, other] = [older.known.get(id), newer.known.get(id)];
    const isWhole = (side: Side, others: Side) => side.changed.has(part) && !others.left.has(part);
    if (one && other) {
      const isOne = isSame(one.content, other.content);
      const states = { base: content, earlier: one.content, later: other.content };
      kept.set(id, isOne ? { id, contents: [one.content] } : { id, ...joinContents(states) });
    } else if (one && (!isSame(one.content, content) || isWhole(older, newer))) {
      kept.set(id, { id, contents: [one.content] });
    } else if (other && (!isSame(other.content, content) || isWhole(newer, older))) {
      kept.set(id, { id, contents: [other.content] });
    }
  }
  return kept;
}

/** What a side still has, with the tables and fenced blocks that it has changed. Half of one would be none. */
export interface Side {
  readonly known: ReadonlyMap<Name, Line>;
  readonly left: ReadonlySet<number>;
  readonly changed: ReadonlySet<number>;
}

export function describeSide(base: readonly Line[], lines: readonly Line[]): Side {
  const [known, left, changed] = [new Map<Name, Line>(), new Set<number>(), new Set<number>()];
  const written = new Set<number>();
  for (const { id, part } of lines) if (typeof id === 'string') written.add(part);
  for (const line of lines) {
    const old = typeof line.id === 'number' ? base[line.id] : undefined;
    if (!old) continue;
    known.set(line.id, line);
    if (!old.isFenced && !old.key.startsWith('|')) continue;
    left.add(old.part);
    if (written.has(line.part) || !isSame(line.content, old.content)) changed.add(old.part);
  }
  return { known, left, changed };
}

function isSame(first: Content, { marker, box, words }: Content): boolean {
  return first.words === words && first.marker === marker && first.box === box;
}
