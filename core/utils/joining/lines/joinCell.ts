import { joinParts } from '../joinWords';
import type { States } from '../states';
import { takeChange } from '../takeChange';
import { joinPhrases } from './joinPhrases';

/** What has become of the words of a line. They are several lines where no single one can hold both versions. */
export interface JoinedWords {
  readonly words: readonly string[];
  /** Whether both sides have made something else of the same words. */
  readonly isContested: boolean;
}

/** Where both sides have changed a cell it holds both, with `gap` between them. */
export function joinCell({ base = '', earlier, later }: States<string>, gap: string) {
  const states = { base, earlier, later };
  const isReplaced = earlier !== later && earlier !== base && later !== base;
  const phrases = isReplaced ? joinPhrases(states) : undefined;
  if (phrases !== undefined) return { text: phrases, isContested: false };
  return {
    text: isReplaced ? joinParts(states, gap) : (takeChange(states) ?? ''),
    isContested: isReplaced && earlier !== '' && later !== '',
  };
}
