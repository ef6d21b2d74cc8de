import { createContext, useContext } from 'react';
import type { confirmAction, promptInput } from './notify';
import type { ToastActions } from './useSnackbar';

export interface ErrorContextValue extends ToastActions {
  readonly confirm: typeof confirmAction;
  readonly prompt: typeof promptInput;
}

export const ErrorContext = createContext<ErrorContextValue | null>(null);

/** The notices and questions of the page, for views. */
export function useError(): ErrorContextValue {
  const value = useContext(ErrorContext);
  if (!value) throw new Error('useError must be used within ErrorProvider');
  return value;
}
