/*
 * Holds whether the mode is on and which ids are chosen in one state, so that both change
 * together. The actions update that state, and a change of the mode is passed on to the caller's
 * callback.
 */
import { useMemo, useState } from 'react';
import { useTellWhile } from '../../utils/hooks/useTellWhile';

/** The mode in which whole blocks are chosen. */
export interface BlockSelect {
  readonly isActive: boolean;
  readonly selectedIds: readonly string[];
  readonly setSelectedIds: (ids: readonly string[]) => void;
  readonly toggle: () => void;
  readonly exit: () => void;
}

const OFF: Pick<BlockSelect, 'isActive' | 'selectedIds'> = { isActive: false, selectedIds: [] };

export function useBlockSelect(onModeChange?: (isActive: boolean) => void): BlockSelect {
  const [state, setState] = useState(OFF);
  useTellWhile(state.isActive, onModeChange);

  const actions = useMemo(
    (): Omit<BlockSelect, keyof typeof OFF> => ({
      // Choosing ids doesn't switch the mode on.
      setSelectedIds: (selectedIds) => setState(({ isActive }) => ({ isActive, selectedIds })),
      toggle: () => setState(({ isActive }) => ({ isActive: !isActive, selectedIds: [] })),
      exit: () => setState(OFF),
    }),
    [],
  );
  // The object stays the same until the state changes, so it can serve as a dependency.
  return useMemo(() => ({ ...state, ...actions }), [state, actions]);
}
