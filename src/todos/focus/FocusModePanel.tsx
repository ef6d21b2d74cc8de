import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import { useRef, useState } from 'react';
import { PauseIcon, PlayIcon } from '../../icons/actionIcons';
import { createAppIcon, glyph } from '../../icons/createAppIcon';
import { circle, roundRect } from '../../icons/shapes';
import { isTodoCompleted } from '../../utils/todos/todoDates';
import { FocusReadout } from './FocusReadout';
import { FocusTaskList } from './FocusTaskList';
import { FocusTint } from './FocusTint';
import { HoldButton } from './HoldButton';
import { RoundButton } from './RoundButton';
import { type FocusModeProps, useFocusMode } from './useFocusMode';

/**
 * Three rows, 5.5 units apart, of a dot with a bar beside it.
 */
const TaskListIcon = createAppIcon(
  'TaskListIcon',
  glyph([6.5, 12, 17.5].flatMap((y) => [circle(5.4, y, 1.4), roundRect(9, y - 1, 11, 2, 1)])),
);

/** One todo at a time, with a timer that adds the time spent to it. */
export function FocusModePanel(props: FocusModeProps) {
  const focus = useFocusMode(props);
  const { current, session, message, isCompleting } = focus;
  const [isListOpen, setListOpen] = useState(false);
  const primaryRef = useRef<HTMLButtonElement>(null);
  // A paused session still exists but has no `startedAt`. The main button thus tells three cases
  // apart: no session starts one, a paused one resumes, a running one pauses.
  const isRunning = session !== null && session.startedAt !== null;
  // Sets false instead of toggling. A click on the list button while the list is open reaches both
  // the button and the click-away listener, and it must end closed.
  const closeList = () => setListOpen(false);
  const pick = (id: number) => {
    focus.pick(id);
    closeList();
  };

  return (
    <Box onKeyDown={({ key }) => key === 'Escape' && closeList()} sx={PANEL_SX}>
      {session && <FocusTint key={session.todoId} isRunning={isRunning} originRef={primaryRef} />}
      <Box sx={{ position: 'relative', maxWidth: '800px', textAlign: 'center' }}>
        <FocusReadout todo={current} session={session} />
        <Box sx={{ display: 'flex', justifyContent: 'center', gap: '28px', marginTop: '36px' }}>
          <RoundButton
            ref={primaryRef}
            label={isRunning ? '暂停' : `${session ? '继续' : '开始'}专注`}
            tone="primary"
            isFilled
            disabled={!current || focus.isSaving || isCompleting}
            onClick={focus.startOrPause}
          >
            {isRunning ? <PauseIcon /> : <PlayIcon />}
          </RoundButton>
          {/* A hold that began on one todo must not complete the next. */}
          <HoldButton
            key={current?.id}
            disabled={!current || isCompleting || isTodoCompleted(current)}
            onHeld={focus.complete}
          />
          <RoundButton
            label="任务列表"
            tone={isListOpen ? 'primary' : 'plain'}
            aria-expanded={isListOpen}
            onClick={() => setListOpen(!isListOpen)}
          >
            <TaskListIcon />
          </RoundButton>
        </Box>
      </Box>
      {isListOpen && (
        <FocusTaskList todos={focus.list} currentId={current?.id} onPick={pick} onClose={closeList} />
      )}
      {message && (
        <Alert severity={message.severity} closeText="关闭" onClose={focus.closeMessage} sx={MESSAGE_SX}>
          {message.text}
        </Alert>
      )}
    </Box>
  );
}

/**
 * `position: relative` makes the panel the frame in which the tint, the list and the message are
 * placed.
 */
const PANEL_SX = {
  position: 'relative',
  display: 'grid',
  placeItems: 'center',
  minHeight: '100%',
  padding: '40px 32px min(88px, 12vh)',
} as const;

/**
 * The message lies below the task list, which has `zIndex` 2.
 */
const MESSAGE_SX = {
  position: 'absolute',
  bottom: '24px',
  left: '50%',
  translate: '-50%',
  zIndex: 1,
  width: 'max-content',
  maxWidth: 'min(400px, 90%)',
} as const;
