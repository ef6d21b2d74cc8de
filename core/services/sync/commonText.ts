import type { NoteType } from '../../../common/types/notes/note';
import { compareLines } from '../../utils/joining/compareLines';
import { countShared } from '../../utils/joining/lines/matchLines';

/**
 * What two states of a text have in common. Where nobody knows any more what both grew out of, it stands in for that: all
 * that only one of them has counts as added there, and so nothing goes.
 */
export function findCommonText(type: NoteType, one: string, other: string): string {
  if (type === 'whiteboard') return ''; // its shapes have ids
  const lines = one.split('\n');
  const common: string[] = [];
  let next = 0;
  for (const { start, length, content } of compareLines(lines, other.split('\n'))) {
    const replaced = lines.slice(start, start + length);
    common.push(...lines.slice(next, start), ...replaced.flatMap((line, at) => pickPart(line, content[at])));
    next = start + length;
  }
  return [...common, ...lines.slice(next)].join('\n');
}

/** A line that somebody has added to should not stand there twice, nor the row of a table with a cell that has got more words. */
function pickPart(one: string, other = ''): string[] {
  const [part = '', whole = ''] = one.length < other.length ? [one, other] : [other, one];
  const { head, tail } = countShared([...part], [...whole]);
  const isLonger = whole.includes(part) || head + tail === [...part].length;
  return part.trim() !== '' && isLonger ? [part] : [];
}
