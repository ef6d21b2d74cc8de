import { mapStates, type States } from '../states';
import { takeChange } from '../takeChange';
import type { Content } from './readLines';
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
export function joinContents(states: States<JoinedLine>): JoinedLine {
  const { id } = states.later;
  const versions = mapStates(states, ({ contents }) => contents[0]);
  const { base, earlier, later } = versions;
  if (!earlier || !later) return states.later;
  const join = (name: keyof Content) => takeChange(mapStates(versions, (content) => content?.[name])) ?? '';
  const joined = { marker: join('marker'), box: join('box'), words: join('words') };
  const isReworded = (content: Content) => content.words !== base?.words;
  if (earlier.words === later.words || ![earlier, later].every(isReworded)) return { id, contents: [joined] };
  const texts = { base: base?.words, earlier: earlier.words, later: later.words };
  const both = joinRows(texts) ?? joinTableBlocks(texts);
  if (!both) return { id, contents: [earlier, later], isContested: true };
  return { id, contents: both.words.map((words) => ({ ...joined, words })), isContested: both.isContested };
}
