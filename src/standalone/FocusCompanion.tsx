/*
 * Draws a small card with the title, due date and running time of a focus session, and sends the
 * user's orders over appBridge. Orders do not change the session here: the card changes only when
 * an update comes back through onUpdate. Between updates a timer moves the clock on once a second
 * while the session runs.
 */
import Box from '@mui/material/Box';
import { useEffect, useState } from 'react';
import type { FocusAction, FocusSession } from '../../common/types/todos/focusSession';
import { useI18n } from '../i18n/translate';
import { PauseIcon, PlayIcon } from '../icons/actionIcons';
import { OpenWindowIcon } from '../icons/controlIcons';
import { glassSx } from '../theme/glass';
import { CompactIconButton } from '../ui/CompactIconButton';
import { ellipsisSx } from '../ui/styles/ellipsisSx';
import { keepEvents } from '../utils/dom/keepEvents';
import { TodoTimeUtils } from '../utils/todos/todoTimes';
import { countFocusSeconds } from './countFocusSeconds';

/** Shows a focus session above other programs. The window that started the session counts and logs the time. */
export function FocusCompanion({ initialData }: { readonly initialData: FocusSession }) {
  const { t } = useI18n();
  const [session, now] = useSession(initialData);
  const [isBusy, setBusy] = useState(false);
  const { title, dueLabel, isPaused } = session;
  const due = dueLabel ? t('windows.focus.due', { date: dueLabel }) : t('windows.focus.noDue');

  // Blocks the pause button until the order has been answered, so a quick second press cannot send
  // another. The release is always reached because send catches a rejected order.
  const order = async (type: FocusAction['type']) => {
    setBusy(true);
    await send(type);
    setBusy(false);
  };

  // A double click that reaches the card sends 'show-main'. The pause button therefore has its own
  // double-click handler, as two quick presses on it are not meant for the card.
  return (
    <Box component="main" onDoubleClick={() => send('show-main')} sx={cardSx}>
      <Box sx={{ ...rowSx, alignItems: 'baseline' }}>
        <Box component="strong" title={title} sx={{ ...lineSx, fontSize: '14.5px', fontWeight: 650 }}>
          {title}
        </Box>
        <Box
          component="time"
          sx={{
            ...digitsSx,
            fontSize: '13px',
            fontWeight: 700,
            color: isPaused ? 'text.secondary' : 'inherit',
          }}
        >
          {TodoTimeUtils.formatSeconds(countFocusSeconds(session, now))}
        </Box>
      </Box>
      <Box sx={rowSx}>
        <Box title={due} sx={{ ...lineSx, ...digitsSx, fontSize: '11.5px', color: 'text.secondary' }}>
          {due}
        </Box>
        <CompactIconButton
          title={t('windows.focus.backToProgram')}
          onClick={() => send('show-main')}
          sx={buttonSx}
        >
          <OpenWindowIcon />
        </CompactIconButton>
        <CompactIconButton
          title={t(isPaused ? 'windows.focus.resume' : 'windows.focus.pause')}
          disabled={isBusy}
          onClick={() => order(isPaused ? 'resume' : 'pause')}
          onDoubleClick={keepEvents.onDoubleClick}
          sx={{ ...buttonSx, color: 'iconAccent' }}
        >
          {isPaused ? <PlayIcon /> : <PauseIcon />}
        </CompactIconButton>
      </Box>
    </Box>
  );
}

/** The latest state of the session, and the time for its clock. */
function useSession(initialData: FocusSession): readonly [FocusSession, number] {
  const [session, setSession] = useState(initialData);
  // Passes the function itself, so React calls it only for the first render.
  const [now, setNow] = useState(Date.now);
  // What onUpdate returns becomes the effect's cleanup. The empty list subscribes once per mount.
  useEffect(
    () =>
      appBridge.focusWindow.onUpdate((changes) => {
        // Updates may carry only some fields: { isPaused: true } keeps the title and the rest. The
        // callback form is needed because this listener would otherwise see the session of the
        // first render forever.
        setSession((last) => ({ ...last, ...changes }));
        // Moves the clock together with the session; otherwise the new state would be counted
        // against a time up to a second old, or older after a pause.
        setNow(Date.now());
      }),
    [],
  );

  const isRunning = session.isFocusing && !session.isPaused;
  // Each tick stores the actual time rather than adding a second, so late ticks do not add up to
  // an error. A paused or ended session has no timer.
  useEffect(() => {
    if (!isRunning) return;
    const timer = setInterval(() => setNow(Date.now()), 1000);
    return () => clearInterval(timer);
  }, [isRunning]);
  return [session, now];
}

/** Never fails: the user sees that nothing has changed, and can press again. */
async function send(type: FocusAction['type']): Promise<void> {
  await appBridge.focusWindow.action({ type }).catch((error) => console.error(error));
}

/**
 * The whole card is a handle for moving the window. The glass style comes second and wins where
 * both set the same property.
 */
const cardSx = [
  {
    height: '100%',
    display: 'flex',
    flexDirection: 'column',
    justifyContent: 'space-between',
    padding: '14px 16px 12px',
    // There a title bar takes of the height.
    '[data-frame="system"] &': { padding: '4px 12px' },
    userSelect: 'none',
    WebkitAppRegion: 'drag',
  },
  (theme: Parameters<typeof glassSx>[0]) => glassSx(theme, 'window', { radius: 'lg' }),
] as const;
const rowSx = { display: 'flex', alignItems: 'center', gap: '6px' } as const;
/**
 * A flex item does not shrink below its content by default; minWidth 0 allows it, so that long
 * text can be cut off with an ellipsis.
 */
const lineSx = {
  flex: 1,
  minWidth: 0,
  ...ellipsisSx,
} as const;
/**
 * Digits of equal width keep the time from shifting at each second.
 */
const digitsSx = { fontVariantNumeric: 'tabular-nums' } as const;
/**
 * Buttons must be taken out of the drag region, or a press would move the window instead of
 * clicking.
 */
const buttonSx = { width: '27px', height: '27px', WebkitAppRegion: 'no-drag' } as const;
