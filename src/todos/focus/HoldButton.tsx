/*
 * Turns a press that lasts into one call of onHeld. The primary pointer button, Space or Enter
 * sets the holder, and that starts both the timer and the transition that fills the ring. Letting
 * go clears the holder, which empties the ring, and the effect's cleanup cancels the timer.
 */
import Box from '@mui/material/Box';
import CircularProgress from '@mui/material/CircularProgress';
import { type KeyboardEvent, useEffect, useState } from 'react';
import { CheckIcon } from '../../icons/actionIcons';
import { useLatest } from '../../utils/hooks/useLatest';
import { RoundButton } from './RoundButton';

const HOLD_MS = 1200;
/** The full ring is seen for a frame. */
const LAST_FRAME_MS = 16;

interface HoldButtonProps {
  readonly disabled: boolean;
  readonly onHeld: () => void;
}

/** Completes the todo when it is held down until the ring around it is full. */
export function HoldButton({ disabled, onHeld }: HoldButtonProps) {
  const [holder, setHolder] = useState<'pointer' | 'key'>();
  const isHeld = holder !== undefined;
  const latestOnHeld = useLatest(onHeld);
  // Set while rendering: a button that is disabled in the middle of a hold drops it, and does not
  // take it up again when enabled.
  if (isHeld && disabled) setHolder(undefined);

  useEffect(() => {
    if (!isHeld) return;
    // Fires after 1200 + 16 = 1216 ms, when the transition of 1200 ms has run out.
    const timer = setTimeout(() => {
      setHolder(undefined);
      latestOnHeld.current();
    }, HOLD_MS + LAST_FRAME_MS);
    return () => clearTimeout(timer);
  }, [isHeld, latestOnHeld]);

  const release = () => setHolder(undefined);
  // A key held down repeats its event. Without the check a new hold would begin as soon as one is
  // completed.
  const pressKey = ({ key, repeat }: KeyboardEvent) => {
    if (!repeat && (key === ' ' || key === 'Enter')) setHolder('key');
  };

  return (
    <Box sx={{ position: 'relative' }}>
      <RoundButton
        label="长按完成"
        tone="success"
        disabled={disabled}
        onPointerDown={({ button }) => !button && setHolder('pointer')}
        onPointerUp={release}
        onPointerLeave={release}
        onPointerCancel={release}
        onKeyDown={pressKey}
        onKeyUp={release}
        // A pointer leaves the keyboard with who writes.
        onBlur={() => holder === 'key' && release()}
      >
        <CheckIcon />
      </RoundButton>
      <CircularProgress
        aria-hidden
        variant="determinate"
        color="success"
        size={80}
        thickness={1.8}
        value={isHeld ? 100 : 0}
        sx={{
          position: 'absolute',
          inset: '-4px',
          pointerEvents: 'none',
          '& circle': { transition: isHeld ? `stroke-dashoffset ${HOLD_MS}ms linear` : 'none' },
        }}
      />
    </Box>
  );
}
