import { useEffect, useEffectEvent, useState } from 'react';
import { isImeComposing } from '../../utils/dom/isImeComposing';

interface Answers<Row> {
  readonly onSelect: (row: Row) => void;
  readonly onClose: () => void;
}

/** Which row is active in a menu that follows what is typed. The keys are heard on the window, ahead of the editor. */
export function useRowKeys<Row>(
  query: string,
  rows: readonly Row[],
  { onSelect, onClose }: Answers<Row>,
): readonly [active: number, activate: (index: number) => void] {
  const [chosen, setChosen] = useState({ query, index: 0 });
  if (chosen.query !== query) setChosen({ query, index: 0 });
  const active = Math.min(chosen.index, rows.length - 1);
  const activate = (index: number) => setChosen({ query, index });

  const findAnswer = (key: string) => {
    if (key === 'Escape') return onClose;
    const row = rows[active];
    if (!row) return undefined;
    if (key === 'Enter' || key === 'Tab') return () => onSelect(row);
    if (key === 'ArrowDown') return () => activate((active + 1) % rows.length);
    return key === 'ArrowUp' ? () => activate((active || rows.length) - 1) : undefined;
  };
  const hear = useEffectEvent((event: KeyboardEvent) => {
    // Of two such menus only one takes a key.
    const answer = isImeComposing(event) || event.defaultPrevented ? undefined : findAnswer(event.key);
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
