import { compareLists } from '../compareLists';
import type { TextChange } from '../types/ai/conversation';

interface LineComparison {
  /** Those that go and those that come. */
  readonly changedLines: number;
  /** Each run of lines that differ is one change. Empty lines alone are none: there is nothing to see. */
  readonly changes: readonly TextChange[];
}

/** What a rewrite does to a text, line by line. */
export function compareLines(before: string, after: string): LineComparison {
  const [old, fresh] = [before.split('\n'), after.split('\n')];
  const changes: TextChange[] = [];
  let changedLines = 0;
  for (const { start, end, newStart, newEnd } of compareLists(old, fresh)) {
    const [removed, added] = [old.slice(start, end), fresh.slice(newStart, newEnd)];
    changedLines += removed.length + added.length;
    if ([...removed, ...added].every((line) => line.trim() === '')) continue;
    changes.push({
      before: removed.join('\n'),
      after: added.join('\n'),
      contextBefore: old[start - 1] ?? '',
      contextAfter: old[end] ?? '',
    });
  }
  return { changedLines, changes };
}
