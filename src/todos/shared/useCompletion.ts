/*
 * Ties one `TwoClickCompletion` to the life of a component and renders again when its marks
 * change.
 */
import { useState } from 'react';
import { useStore } from 'zustand';
import { useLatest } from '../../utils/hooks/useLatest';
import { type CompletionEffects, type CompletionMarks, TwoClickCompletion } from './TwoClickCompletion';

export type Completion = CompletionMarks & Pick<TwoClickCompletion, 'toggle' | 'celebrate'>;

/** The two-click completion of one view. `toggle` and `celebrate` stay the same. */
export function useCompletion(effects: CompletionEffects): Completion {
  const latest = useLatest(effects);
  const [{ marks, toggle, celebrate }] = useState(() => new TwoClickCompletion(() => latest.current));
  return { ...useStore(marks), toggle, celebrate };
}
