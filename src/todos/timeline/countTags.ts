/*
 * Tallies tags in a map, then sorts by count and, for ties, by name.
 */
import type { PageNote } from '../../../common/types/notes/note';

interface TagCount {
  readonly name: string;
  readonly count: number;
}

/** How many notes carry each tag, the most used first. */
export function countTags(notes: readonly PageNote[]): readonly TagCount[] {
  const counts = new Map<string, number>();
  // The set makes a note tagged a, a, b count once for a.
  for (const name of notes.flatMap(({ tags }) => [...new Set(tags)]))
    counts.set(name, (counts.get(name) ?? 0) + 1);
  return [...counts]
    .map(([name, count]) => ({ name, count }))
    .sort((a, b) => b.count - a.count || a.name.localeCompare(b.name));
}
