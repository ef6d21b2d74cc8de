/*
 * Turns the events sent through notify into what the page shows. One subscriber sorts each event
 * into the queue of questions, the pile of unread notices, the toast with an action or the plain
 * snackbar. Views below reach the same snackbar through the context, while their confirm and
 * prompt go through notify and come back here as questions.
 */
import Portal from '@mui/material/Portal';
import { type ReactNode, useLayoutEffect, useMemo, useState } from 'react';
import { useFullScreenElement } from '../../utils/dom/useFullScreenElement';
import { confirmAction, type NotifyEvent, promptInput, subscribeNotify } from './notify';
import { type Question, QuestionDialog } from './QuestionDialog';
import { ActionToast, type ActionToastState, PlainToast } from './toasts';
import { type UnreadNotice, UnreadToast } from './UnreadToast';
import { ErrorContext, type ErrorContextValue } from './useError';
import { useSnackbar } from './useSnackbar';

/** Stands around the whole page and draws its notices and small questions. */
export function ErrorProvider({ children }: { readonly children?: ReactNode }) {
  const { snackbar, closeSnackbar, showError, showWarning, showSuccess, showInfo, handleError } =
    useSnackbar();
  const [actionToast, setActionToast] = useState<ActionToastState | null>(null);
  const [unread, setUnread] = useState<readonly UnreadNotice[]>([]);
  const [questions, setQuestions] = useState<readonly Question[]>([]);
  const fullScreenElement = useFullScreenElement();

  // Before the effects of the views inside, so that what they report finds the page.
  useLayoutEffect(() => {
    const draw = (event: NotifyEvent) => {
      // Questions line up instead of replacing each other, because each has a caller waiting for
      // its answer.
      if (event.type !== 'toast') return setQuestions((waiting) => [...waiting, event]);
      const { action, message, severity, stay, isToBeRead } = event;
      // The order of these checks decides: a notice that is to be read joins the pile before its
      // action or severity is looked at.
      if (isToBeRead) return setUnread((others) => [...others, { severity, message }]);
      // The time of arrival serves as the key of the toast, so a later one is mounted anew instead
      // of taking over the state of the one before.
      if (action) return setActionToast({ action, message, severity, arrivedAt: Date.now() });
      if (severity === 'error') return showError(null, message, stay);
      if (severity === 'warning') return showWarning(message, stay);
      if (severity === 'success') return showSuccess(message, stay);
      showInfo(message);
    };
    return subscribeNotify(draw);
  }, [showError, showWarning, showSuccess, showInfo]);

  // Kept stable, so that a new toast or question doesn't render every user of the context again.
  const value = useMemo<ErrorContextValue>(
    () => ({
      showError,
      showWarning,
      showSuccess,
      showInfo,
      handleError,
      confirm: confirmAction,
      prompt: promptInput,
    }),
    [showError, showWarning, showSuccess, showInfo, handleError],
  );

  // The toasts move into the full-screen element, since the browser shows nothing outside it. An
  // answered question leaves the queue only if it is still the first, so a repeated answer can't
  // drop the one behind it.
  return (
    <ErrorContext.Provider value={value}>
      {children}
      <Portal container={fullScreenElement}>
        {actionToast && (
          <ActionToast
            key={actionToast.arrivedAt}
            toast={actionToast}
            onClosed={() => setActionToast(null)}
          />
        )}
        <PlainToast toast={snackbar} onClose={closeSnackbar} />
        {unread.length > 0 && <UnreadToast notices={unread} onClose={() => setUnread([])} />}
      </Portal>
      <QuestionDialog
        question={questions[0]}
        onAnswered={(answered) =>
          setQuestions((waiting) => (waiting[0] === answered ? waiting.slice(1) : waiting))
        }
      />
    </ErrorContext.Provider>
  );
}
