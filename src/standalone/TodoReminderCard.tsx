import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import { useEffect, useRef, useState } from 'react';
import { inOneLine } from '../../common/cutText';
import type { TodoReminder, TodoReminderAction } from '../../common/types/todos/todoReminder';
import { useI18n } from '../i18n/translate';
import { CheckIcon } from '../icons/actionIcons';
import { ClockIcon, CloseIcon, OpenWindowIcon } from '../icons/controlIcons';
import { glassSx } from '../theme/glass';
import { CompactIconButton } from '../ui/CompactIconButton';
import { cutLinesSx } from '../ui/styles/cutLinesSx';
import { keepEvents } from '../utils/dom/keepEvents';
import { onFirstClick } from '../utils/dom/onFirstClick';
import { useEachMinute } from '../utils/hooks/useEachMinute';
import { SECOND_CLICK_MS } from '../utils/todos/secondClick';
import { TodoTimeUtils } from '../utils/todos/todoTimes';

/** A todo that is due, and what the user can do with it at once. */
export function TodoReminderCard({ initialData }: { readonly initialData: TodoReminder }) {
  const { t } = useI18n();
  // The local act is the guarded way to the core; the buttons and the card's double click all go
  // through it.
  const [{ todo, remainingCount }, isPending, act] = useReminder(initialData);
  // Draws the card again as time passes, since the two values below depend on the present day and
  // no update may come for hours.
  useEachMinute();
  const isOverdue = TodoTimeUtils.isOverdue(todo.due_date);
  const date = TodoTimeUtils.formatForDisplay(todo.due_date, { shortFormat: true });
  // The next reminder is there before the second half of a double click, which must not answer it unseen.
  const answerWith = (action: TodoReminderAction) => ({
    onClick: onFirstClick(() => act(action)),
    onDoubleClick: keepEvents.onDoubleClick,
  });

  return (
    <Box component="main" onDoubleClick={() => act({ type: 'open' })} sx={cardSx}>
      <Box sx={{ display: 'flex', alignItems: 'center', gap: '8px', minHeight: '22px' }}>
        <Box sx={{ fontSize: '12px', fontWeight: 650, color: isOverdue ? 'error.main' : 'text.secondary' }}>
          {date
            ? t(isOverdue ? 'windows.reminder.overdue' : 'windows.reminder.due', { date })
            : t('windows.reminder.noDue')}
        </Box>
        <Box sx={{ flex: 1 }} />
        {remainingCount > 0 && (
          <Box sx={{ fontSize: '11.5px', color: 'text.secondary', fontVariantNumeric: 'tabular-nums' }}>
            {t('windows.reminder.more', { count: remainingCount })}
          </Box>
        )}
        <CompactIconButton
          title={t('windows.reminder.dismiss')}
          disabled={isPending}
          {...answerWith({ type: 'dismiss' })}
          sx={{ width: '24px', height: '24px' }}
        >
          <CloseIcon />
        </CompactIconButton>
      </Box>
      <Box component="strong" title={inOneLine(todo.content, 1000)} sx={contentSx}>
        {inOneLine(todo.content ?? '', 1000) || t('windows.reminder.untitled')}
      </Box>
      <Box sx={{ display: 'flex', alignItems: 'center', justifyContent: 'flex-end', gap: '6px' }}>
        <Button
          size="small"
          color="inherit"
          startIcon={<ClockIcon />}
          disabled={isPending}
          {...answerWith({ type: 'snooze', minutes: 10 })}
        >
          {t('windows.reminder.snooze')}
        </Button>
        <CompactIconButton
          title={t('windows.reminder.open')}
          disabled={isPending}
          {...answerWith({ type: 'open' })}
          sx={{ width: '28px', height: '28px' }}
        >
          <OpenWindowIcon />
        </CompactIconButton>
        <Button
          size="small"
          variant="contained"
          startIcon={<CheckIcon />}
          disabled={isPending}
          {...answerWith({ type: 'complete' })}
        >
          {t('windows.reminder.complete')}
        </Button>
      </Box>
    </Box>
  );
}

/** The shown reminder, whether the core is busy with an answer to it, and how to answer. */
function useReminder(initialData: TodoReminder) {
  // The initial data count for the first render alone; after that, updates replace them.
  const [reminder, setReminder] = useState(initialData);
  const [isPending, setPending] = useState(false);
  // Minus infinity makes the first difference infinite, so a first completion is never held back.
  // It is a ref because a change of it needn't draw anything.
  const completedAt = useRef(Number.NEGATIVE_INFINITY);
  useEffect(
    () =>
      appBridge.todoReminder.onUpdate((next) => {
        // An empty update leaves the last reminder on show but still unlocks the buttons.
        if (next) setReminder(next);
        setPending(false);
      }),
    [],
  );

  const act = (action: TodoReminderAction) => {
    // The time limit holds for completing alone. Dismissing, snoozing and opening wait just for
    // the pending answer.
    const isComplete = action.type === 'complete';
    // The second click would complete the next one unread.
    if (isPending || (isComplete && performance.now() - completedAt.current < SECOND_CLICK_MS)) return;
    // After an answer the next reminder comes, or the window goes: another press would meet the wrong todo.
    setPending(true);
    // On success the card stays locked here; the unlocking is left to the next update.
    appBridge.todoReminder.action(action).then(
      () => {
        // Measured from the core's answer, not from the click. If that comes at 5000 ms, another
        // completion is refused until 5000 plus SECOND_CLICK_MS, however long the core took.
        if (isComplete) completedAt.current = performance.now();
      },
      (error) => {
        // The same reminder is still shown, so the user may try again at once: no time of
        // completion has been set.
        console.error(error);
        setPending(false);
      },
    );
  };
  // The const assertion keeps this a tuple, so each part has its own type when it is taken apart.
  return [reminder, isPending, act] as const;
}

/**
 * A list, because the glass look has to be worked out from the theme while the rest is fixed.
 */
const cardSx = [
  {
    height: '100%',
    display: 'flex',
    flexDirection: 'column',
    justifyContent: 'space-between',
    padding: '12px 14px',
    // There a title bar takes of the height.
    '[data-frame="system"] &': { padding: '6px 12px' },
    userSelect: 'none',
  },
  (theme: Parameters<typeof glassSx>[0]) => glassSx(theme, 'window', { radius: 'lg' }),
] as const;

const contentSx = {
  ...cutLinesSx(2),
  minHeight: '38px',
  fontSize: '15.5px',
  fontWeight: 650,
  lineHeight: 1.35,
} as const;
