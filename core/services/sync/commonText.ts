import { countShared } from '../../../common/compareLists';
import type { NoteType } from '../../../common/types/notes/note';
import type { Content } from '../../utils/joining/lines/line';
import { matchTexts } from '../../utils/joining/lines/matchTexts';
import { readLines } from '../../utils/joining/lines/readLines';
import { type WrittenLine, writeLines } from '../../utils/joining/lines/writeLines';

/**
 * What two states of a text have in common. Where nobody knows any more what both grew out of, it stands in for that: all
 * that only one of them has counts as added there, and so nothing goes.
 */
export function findCommonText(type: NoteType, one: string, other: string): string {
  if (type === 'whiteboard') return ''; // its shapes have ids
  const [lines, others] = [readLines(one), readLines(other)];
  // Either can have come out of the other.
  const [matches, back] = [matchTexts(lines, others), matchTexts(others, lines)];
  const partners = new Map(others.map((line, place) => [matches.get(place), line]));
  const common: WrittenLine[] = [];
  for (const [index, line] of lines.entries()) {
    const place = back.get(index) ?? -1;
    const partner = partners.get(index) ?? (matches.get(place) === undefined ? others[place] : undefined);
    const content = pickCommon(line.content, partner?.content);
    if (content) common.push({ ...line, parent: line.parent?.id, content });
  }
  return writeLines(common);
}

/** Who has ticked or gone on with a line should not have it twice. */
function pickCommon(one: Content, other?: Content): Content | undefined {
  if (!other) return undefined;
  const words = one.words === other.words ? one.words : pickPart(one.words, other.words);
  return words === undefined ? undefined : { ...one, words, box: /x/i.test(one.box) ? other.box : one.box };
}

function pickPart(one: string, other: string): string | undefined {
  const [part, whole] = one.length < other.length ? [one, other] : [other, one];
  const { head, tail } = countShared([...part], [...whole]);
  const isLonger = whole.includes(part) || head + tail === [...part].length;
  return part.trim() !== '' && isLonger ? part : undefined;
}
