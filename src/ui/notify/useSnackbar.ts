import { useMemo, useState } from 'react';
import type { Severity, ToastStay } from './notify';

export interface SnackbarState {
  readonly open: boolean;
  readonly message: string;
  readonly severity: Severity;
  readonly stay?: ToastStay;
}

export interface ToastActions {
  /** Logs the error, if there is one, and shows the text or else what the error tells. */
  readonly showError: (error?: unknown, text?: string | null, stay?: ToastStay) => void;
  readonly showWarning: (text: string, stay?: ToastStay) => void;
  readonly showSuccess: (text: string, stay?: ToastStay) => void;
  readonly showInfo: (text: string) => void;
  /** The same action, but its failures are shown before they reach the caller. */
  readonly handleError: <Args extends unknown[], Result>(
    action: (...args: Args) => Result | Promise<Result>,
  ) => (...args: Args) => Promise<Result>;
}

interface Snackbar extends ToastActions {
  readonly snackbar: SnackbarState;
  readonly closeSnackbar: () => void;
}

/** One toast at a time: a new one takes the place of the last. */
export function useSnackbar(): Snackbar {
  const [snackbar, setSnackbar] = useState<SnackbarState>({ open: false, message: '', severity: 'error' });

  const actions = useMemo(() => {
    const show = (severity: Severity) => (message: string, stay?: ToastStay) =>
      setSnackbar({ open: true, message, severity, stay });
    const showError: ToastActions['showError'] = (error, text, stay) => {
      if (error) console.error(error);
      show('error')(text || tellError(error) || '操作失败', stay);
    };
    const handleError: ToastActions['handleError'] =
      (action) =>
      async (...args) => {
        try {
          return await action(...args);
        } catch (error) {
          showError(error);
          throw error;
        }
      };
    return {
      showError,
      showWarning: show('warning'),
      showSuccess: show('success'),
      showInfo: show('info'),
      handleError,
      // The text stays, so that the toast doesn't change while it fades out.
      closeSnackbar: () => setSnackbar((last) => ({ ...last, open: false })),
    };
  }, []);

  return { snackbar, ...actions };
}

function tellError(error: unknown): string | undefined {
  if (typeof error === 'string') return error;
  if (typeof error !== 'object' || error === null) return undefined;
  if ('message' in error && error.message) return String(error.message);
  if ('error' in error && error.error) return String(error.error);
  return undefined;
}
