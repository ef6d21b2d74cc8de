import { createContext, useContext } from 'react';
import type { StandaloneState } from './useStandaloneStore';

/** The data of a secondary window, in the form in which the main store has that of the main window. */
interface StandaloneContextValue extends StandaloneState {
  readonly isStandaloneMode: true;
  /** Until the window has what it was opened for. */
  readonly isLoading: boolean;
}

export const StandaloneContext = createContext<StandaloneContextValue | null>(null);

/** Fails in the main window. That is how components which run in both kinds of window tell them apart. */
export function useStandaloneContext(): StandaloneContextValue {
  const value = useContext(StandaloneContext);
  if (!value) throw new Error('useStandaloneContext must be used within StandaloneProvider');
  return value;
}
