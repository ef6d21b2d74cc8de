import { formatTags, parseTags } from '../../../common/parseTags';
import type { TodoColumns, TodoRecord, TodoTexts } from '../../../common/types/todos/todo';

/** The changes with what others have written in the same fields since their writer read these. */
export function keepOthersTexts(
  columns: TodoColumns,
  base: Partial<TodoTexts>,
  stored: TodoRecord,
): TodoColumns {
  const merge = (name: keyof TodoTexts, mergeChanges: Merge) => {
    const { [name]: mine } = columns;
    const [read, theirs] = [base[name], stored[name] ?? ''];
    if (mine === undefined || read === undefined || theirs === mine) return undefined;
    return { [name]: theirs === read ? mine : mergeChanges({ read, mine, theirs }) };
  };
  return {
    ...columns,
    ...merge('content', (texts) => mergeTexts(texts, splitWords, ' ')),
    ...merge('description', (texts) => mergeTexts(texts, splitLines, '\n')),
    ...merge('tags', mergeTags),
  };
}

interface Versions {
  readonly read: string;
  readonly mine: string;
  readonly theirs: string;
}

type Merge = (versions: Versions) => string;

const splitLines = (text: string) => text.split(/(\n)/);
const splitWords = (text: string) => text.match(/\p{Script=Han}|\s+|[^\s\p{Script=Han}]+/gu) ?? [];

/** Where both have changed the same place, it holds both. */
function mergeTexts(
  { read, mine, theirs }: Versions,
  split: (text: string) => string[],
  gap: string,
): string {
  const [from, own, other] = [split(read), split(mine), split(theirs)];
  const changes = [findChange(from, own), findChange(from, other)].sort(
    (a, b) => a.start - b.start || a.end - b.end,
  );
  const [first, second] = changes;
  if (!first || !second) return mine;
  const areApart = first.end <= second.start && first.start < second.end;
  if (areApart) {
    return [
      ...from.slice(0, first.start),
      ...first.pieces,
      ...from.slice(first.end, second.start),
      ...second.pieces,
      ...from.slice(second.end),
    ].join('');
  }
  const end = Math.max(first.end, second.end);
  const inPlace = (pieces: readonly string[]) =>
    pieces.slice(first.start, pieces.length - (from.length - end)).join('');
  const both = joinTexts(inPlace(other), inPlace(own), gap);
  return from.slice(0, first.start).join('') + both + from.slice(end).join('');
}

/** The one stretch outside of which both are the same. */
function findChange(from: readonly string[], to: readonly string[]) {
  const shorter = Math.min(from.length, to.length);
  let start = 0;
  while (start < shorter && from[start] === to[start]) start += 1;
  let rest = 0;
  while (rest < shorter - start && from.at(-1 - rest) === to.at(-1 - rest)) rest += 1;
  return { start, end: from.length - rest, pieces: to.slice(start, to.length - rest) };
}

function joinTexts(one: string, other: string, gap: string): string {
  if (one.includes(other)) return one;
  if (other.includes(one)) return other;
  return /\s$/.test(one) || /^\s/.test(other) ? one + other : one + gap + other;
}

function mergeTags({ read, mine, theirs }: Versions): string {
  const [before, own, other] = [parseTags(read), parseTags(mine), parseTags(theirs)];
  const kept = other.filter((tag) => own.includes(tag) || !before.includes(tag));
  return formatTags([...new Set([...kept, ...own.filter((tag) => !before.includes(tag))])]);
}
