/*
 * Holds the state of the search box: the text, the active result and whether the list is open.
 * Results are derived from the text, so typing starts again at the first one. Picking a result or
 * pressing Escape empties the field and closes the list.
 */
import { type FocusEvent, type KeyboardEvent, useMemo, useState } from 'react';
import { isImeComposing } from '../../utils/dom/isImeComposing';
import { isGivenBack } from '../../utils/dom/rememberFocus';
import { type SearchEntry, searchSettings } from './searchSettings';

const STEPS: Readonly<Record<string, number>> = { ArrowDown: 1, ArrowUp: -1 };

export function resultId({ id }: SearchEntry): string {
  return `setting-result-${id}`;
}

/** The query, its results, and the way of the keys through them. */
export function useSearchBox(onNavigate: (entry: SearchEntry) => void) {
  const [query, setQuery] = useState('');
  const [activeIndex, setActiveIndex] = useState(0);
  const [isOpen, setOpen] = useState(false);
  const results = useMemo(() => searchSettings(query), [query]);
  const active = results[activeIndex];

  const type = (text: string) => {
    setQuery(text);
    setActiveIndex(0);
    setOpen(true);
  };
  const close = () => {
    // type also opens the list, so closing has to come after it.
    type('');
    setOpen(false);
  };
  const pick = (entry: SearchEntry) => {
    onNavigate(entry);
    close();
  };
  const move = (step: number) => {
    // Wraps at both ends: with 2 results, a step of -1 from 0 gives (0 - 1 + 2) % 2 = 1. Without
    // results this would be NaN, so onKeyDown moves only when one is active.
    const index = (activeIndex + step + results.length) % results.length;
    const next = results[index];
    setActiveIndex(index);
    if (next) document.getElementById(resultId(next))?.scrollIntoView({ block: 'nearest' });
  };
  const onKeyDown = (event: KeyboardEvent) => {
    if (isImeComposing(event)) return;
    const step = STEPS[event.key];
    if (event.key === 'Escape') {
      // Keeps listeners further out, such as those on the window, from acting on the same Escape.
      event.stopPropagation();
      close();
    } else if (step && active) move(step);
    else if (event.key === 'Enter' && active) pick(active);
    else return;
    event.preventDefault();
  };
  const onBlur = ({ currentTarget, relatedTarget }: FocusEvent) => {
    // Focus that moves within the box leaves the list open. A null target counts as outside.
    if (!currentTarget.contains(relatedTarget)) setOpen(false);
  };

  const isListShown = isOpen && query.trim() !== '';
  const open = () => isGivenBack() || setOpen(true);
  return { query, results, active, isListShown, type, pick, open, setActiveIndex, onKeyDown, onBlur };
}
