import { mapStates, type States } from '../states';
import { takeChange } from '../takeChange';
import { opensFence } from './fences';
import { joinPhrases } from './joinPhrases';
import type { Content } from './line';
import { joinRows } from './rows';
import { joinTableBlocks } from './tableBlocks';

/** What has become of a line. */
export interface JoinedLine {
  readonly id: number | string;
  /** Both versions, where both sides have given it other words. */
  readonly contents: readonly Content[];
  readonly isContested?: boolean;
}

/** A tick or another place on one side and other words on the other are no two lines. */
export function joinContents(versions: Required<States<Content>>): Omit<JoinedLine, 'id'> {
  const { base, earlier, later } = versions;
  const join = (name: keyof Content) => takeChange(mapStates(versions, (content) => content[name])) ?? '';
  const joined = { marker: join('marker'), box: join('box'), words: join('words') };
  const isReworded = ({ words }: Content) => words !== base.words;
  if (earlier.words === later.words || ![earlier, later].every(isReworded)) return { contents: [joined] };
  if (base.words === '') return { contents: [earlier, later] };
  const texts = mapStates(versions, ({ words }) => words);
  const both = joinRows(texts) ?? joinTableBlocks(texts);
  if (both)
    return { contents: both.words.map((words) => ({ ...joined, words })), isContested: both.isContested };
  const words = joinPhrases(texts);
  if (words !== undefined) return { contents: [{ ...joined, words }] };
  // Two openings of one block of code would swallow it.
  return { contents: opensFence(later.words) ? [later] : [earlier, later], isContested: true };
}
