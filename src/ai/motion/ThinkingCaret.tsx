/*
 * Shows a text being typed and erased in a loop, with a caret after it. `typeOut` runs the loop
 * and reports back through callbacks, while the component holds only the letters shown so far.
 * When paused or when reduced motion is preferred, the whole text stands still.
 */
import Box from '@mui/material/Box';
import { alpha, type CSSObject, type Theme } from '@mui/material/styles';
import { useEffect, useEffectEvent, useState } from 'react';
import { blinkSx } from '../../ui/styles/stillForm';
import { prefersReducedMotion } from '../../utils/dom/prefersReducedMotion';
import { typeOut } from './typeOut';

interface ThinkingCaretProps {
  readonly text: string;
  readonly fontSize?: number;
  /** Each time the text has been typed and erased. */
  readonly onCycle?: () => void;
  readonly paused?: boolean;
}

/** A text that types itself, again and again. */
export function ThinkingCaret({ text, fontSize = 12, onCycle, paused = false }: ThinkingCaretProps) {
  const isStill = paused || prefersReducedMotion();
  const [typed, setTyped] = useState('');
  // Effect events read the latest props, so a new text or callback is picked up without restarting
  // the loop.
  const readText = useEffectEvent(() => text);
  const endCycle = useEffectEvent(() => onCycle?.());
  useEffect(() => {
    if (isStill) return;
    // Clears letters left over from a run that a pause had cut short.
    setTyped('');
    // What `typeOut` returns serves as the effect's cleanup.
    return typeOut({ readText, show: setTyped, onCycle: endCycle });
  }, [isStill]);

  // The label carries the whole text, so assistive technology is not given the changing letters.
  return (
    <Box component="span" role="img" aria-label={text} sx={lineSx} style={{ fontSize }}>
      <span aria-hidden>{isStill ? text : typed}</span>
      <Box component="span" aria-hidden sx={[caretSx, !isStill && blinkSx]} />
    </Box>
  );
}

/**
 * The minimum height keeps the line from collapsing while no letters show, and `pre` keeps a
 * trailing space visible during typing.
 */
const lineSx = ({ palette }: Theme): CSSObject => ({
  display: 'inline-flex',
  alignItems: 'center',
  minHeight: '1.6em',
  whiteSpace: 'pre',
  color: alpha(palette.text.primary, 0.7),
});

const caretSx: CSSObject = {
  width: '1px',
  height: '0.9em',
  marginLeft: '2px',
  opacity: 0.5,
  backgroundColor: 'currentColor',
};
