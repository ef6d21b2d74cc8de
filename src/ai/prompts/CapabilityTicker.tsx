/*
 * Shows one example at a time on a button that passes the example's prompt to onSelect. The index
 * in state chooses the example, ThinkingCaret types its text, and onCycle moves the index on.
 * Typing pauses when the parent asks for it or while the page is hidden.
 */
import Box from '@mui/material/Box';
import ButtonBase from '@mui/material/ButtonBase';
import type { SxProps, Theme } from '@mui/material/styles';
import Tooltip from '@mui/material/Tooltip';
import { useState, useSyncExternalStore } from 'react';
import { sxList } from '../../ui/styles/sxList';
import { ThinkingCaret } from '../motion/ThinkingCaret';
import { CAPABILITY_EXAMPLES } from './capabilityExamples';

interface CapabilityTickerProps {
  readonly onSelect: (prompt: string) => void;
  readonly paused?: boolean;
  readonly sx?: SxProps<Theme>;
}

/**
 * Only one example is seen at a time, so the group's name lists the labels of them all.
 */
const GROUP_NAME = `AI 功能示例：${CAPABILITY_EXAMPLES.map(({ label }) => label).join('、')}`;

/** Types out one example after the other of what the assistant can do. */
export function CapabilityTicker({ onSelect, paused = false, sx }: CapabilityTickerProps) {
  const [index, setIndex] = useState(0);
  const isHidden = useSyncExternalStore(onVisibilityChange, () => document.hidden);
  const example = CAPABILITY_EXAMPLES[index];
  // With no examples the index finds nothing. The check stands after the hooks, which have to run
  // in every render.
  if (!example) return null;

  // The key gives each example a new caret, so none takes over the progress of the one before. The
  // remainder leads back to the start: of three examples, index 2 is followed by 0.
  return (
    <Box role="group" aria-label={GROUP_NAME} sx={[{ width: '100%', textAlign: 'center' }, ...sxList(sx)]}>
      <Tooltip describeChild placement="top" title={example.detail}>
        <ButtonBase
          aria-label={`试试 AI：${example.label}`}
          onClick={() => onSelect(example.prompt)}
          sx={buttonSx}
        >
          试试：
          <ThinkingCaret
            key={index}
            text={example.text}
            fontSize={13}
            paused={paused || isHidden}
            onCycle={() => setIndex((index + 1) % CAPABILITY_EXAMPLES.length)}
          />
        </ButtonBase>
      </Tooltip>
    </Box>
  );
}

/**
 * Stands outside the component to stay the same function, since React subscribes again whenever it
 * gets another one.
 */
function onVisibilityChange(listener: () => void): () => void {
  document.addEventListener('visibilitychange', listener);
  return () => document.removeEventListener('visibilitychange', listener);
}

const buttonSx = {
  width: '100%',
  height: '30px',
  borderRadius: '8px',
  fontFamily: 'inherit',
  fontSize: '13px',
  lineHeight: 1.6,
  color: 'text.secondary',
  '&:hover, &.Mui-focusVisible': { backgroundColor: 'action.hover' },
} as const;
