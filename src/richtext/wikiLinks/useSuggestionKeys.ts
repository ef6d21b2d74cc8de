/*
 * Holds the index of the active entry together with the query it was chosen for, and turns key
 * presses into a move, a choice or a close. A key that has an answer stops here, and the others go
 * on to the editor.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { isImeComposing } from '../../utils/isImeComposing';
import type { SuggestionEntry } from './suggestionEntries';

interface Answers {
  readonly onSelect: (title: string) => void;
  readonly onClose: () => void;
}

/** Which entry is active. The keys are heard on the window, ahead of the editor. */
export function useSuggestionKeys(
  query: string,
  entries: readonly SuggestionEntry[],
  { onSelect, onClose }: Answers,
): readonly [active: number, activate: (index: number) => void] {
  const [chosen, setChosen] = useState({ query, index: 0 });
  // Setting state during the render restarts it, so a new query starts at its first entry.
  if (chosen.query !== query) setChosen({ query, index: 0 });
  // With no entries this is -1, and only Escape is answered.
  const active = Math.min(chosen.index, entries.length - 1);
  const activate = (index: number) => setChosen({ query, index });

  const findAnswer = (key: string) => {
    if (key === 'Escape') return onClose;
    const entry = entries[active];
    if (!entry) return undefined;
    if (key === 'Enter' || key === 'Tab') return () => onSelect(entry.title);
    if (key === 'ArrowDown') return () => activate((active + 1) % entries.length);
    // Index 0 counts as the length: of three entries, 0 leads to 2, and 2 to 1.
    return key === 'ArrowUp' ? () => activate((active || entries.length) - 1) : undefined;
  };
  const hear = useEffectEvent((event: KeyboardEvent) => {
    const answer = isImeComposing(event) ? undefined : findAnswer(event.key);
    if (!answer) return;
    event.preventDefault();
    event.stopPropagation();
    answer();
  });
  useEffect(() => {
    window.addEventListener('keydown', hear, true);
    return () => window.removeEventListener('keydown', hear, true);
  }, []);
  return [active, activate];
}
