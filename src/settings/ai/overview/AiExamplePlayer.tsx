/*
 * Shows a row of dots and, below it, one example request with its steps. useExamplePlayback says
 * which example is current and how many of its steps are revealed, and a click on a dot calls
 * select to jump there. Example turns the revealed number into a state for each step, and the
 * styles read that state from data attributes.
 */
import Box from '@mui/material/Box';
import ButtonBase from '@mui/material/ButtonBase';
import { alpha, type CSSObject, keyframes, type Theme } from '@mui/material/styles';
import { Fragment } from 'react';
import { ChevronRightIcon } from '../../../icons/controlIcons';
import { stillForm } from '../../../ui/styles/stillForm';
import { Caption } from '../../shared/texts';
import { AI_DEMO_EXAMPLES, useExamplePlayback } from './useExamplePlayback';

/** Plays requests to the assistant and the steps that it would take. */
export function AiExamplePlayer() {
  // The current example is found by identity below, which works because the hook takes it from the
  // same AI_DEMO_EXAMPLES array. A copy would match none of them and leave the place blank.
  const { index, revealed, example, select } = useExamplePlayback();
  return (
    <Box sx={{ marginTop: '16px', paddingTop: '12px', borderTop: 1, borderColor: 'divider' }}>
      <Box sx={{ display: 'flex', alignItems: 'center', marginBottom: '8px' }}>
        <Caption sx={{ marginRight: '6px' }}>示例</Caption>
        {AI_DEMO_EXAMPLES.map(({ ask }, dot) => (
          <ButtonBase
            key={ask}
            aria-label={`示例 ${dot + 1}`}
            aria-current={dot === index}
            onClick={() => select(dot)}
            sx={dotSx}
          />
        ))}
      </Box>
      {/* All lie in one place, the others unseen: the card keeps its height, and the page below it holds still. */}
      <Box sx={{ display: 'grid', '& > *': { gridArea: '1 / 1' } }}>
        {AI_DEMO_EXAMPLES.map((one) => (
          <Example
            key={one.ask}
            {...one}
            isShown={one === example}
            revealed={one === example ? revealed : 0}
          />
        ))}
      </Box>
    </Box>
  );
}

interface ExampleProps {
  readonly ask: string;
  /**
   * The texts are used as React keys, so no step may occur twice in one example.
   */
  readonly steps: readonly string[];
  readonly isShown: boolean;
  /**
   * Counts steps from the start, from 0 (all waiting) up to steps.length (all done).
   */
  readonly revealed: number;
}

function Example({ ask, steps, isShown, revealed }: ExampleProps) {
  // The newest revealed step is running until the last one has appeared. With revealed 2 of 4,
  // step 0 is done, step 1 running, steps 2 and 3 waiting; with revealed 4, the second test fails
  // for the last step as well and all four are done.
  const stateOf = (step: number) => {
    if (step >= revealed) return 'waiting';
    return step === revealed - 1 && revealed < steps.length ? 'running' : 'done';
  };
  // Hidden by visibility rather than display: the example still takes up its room, yet can't be
  // reached by pointer or screen reader.
  return (
    <div style={{ visibility: isShown ? 'visible' : 'hidden' }}>
      <Box data-shown={isShown} sx={bubbleSx}>
        {ask}
      </Box>
      <Box sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: '4px', marginTop: '10px' }}>
        {steps.map((step, position) => (
          <Fragment key={step}>
            {position > 0 && <ChevronRightIcon sx={arrowSx} opacity={position < revealed ? 1 : 0.35} />}
            <Box data-step={stateOf(position)} sx={stepSx}>
              {step}
            </Box>
          </Fragment>
        ))}
      </Box>
    </div>
  );
}

/**
 * Gives the start alone; the end is the element's own style, so the bubble comes to rest in its
 * normal place.
 */
const rise = keyframes({ from: { opacity: 0, transform: 'translateY(4px)' } });
/**
 * Fades to the middle and back to the element's own opacity, which makes the loop seamless.
 */
const pulse = keyframes({ '50%': { opacity: 0.3 } });

/**
 * An arrow brightens together with the step that it points to, as both compare the same position
 * with revealed.
 */
const arrowSx: CSSObject = { fontSize: '14px', color: 'text.secondary', transition: 'opacity 200ms ease' };

/**
 * The padding makes a 6px dot a target of 14 by 20 pixels. The current dot widens to 14px, and its
 * radius of 3px, half the height, keeps the ends round. The selector relies on aria-current, so
 * the look and what a screen reader hears can't drift apart.
 */
function dotSx({ palette }: Theme): CSSObject {
  return {
    padding: '7px 4px',
    borderRadius: '6px',
    '&::before': {
      content: '""',
      width: '6px',
      height: '6px',
      borderRadius: '3px',
      backgroundColor: palette.action.disabled,
      transition: 'width 200ms ease, background-color 200ms ease',
    },
    '&[aria-current="true"]::before': { width: '14px', backgroundColor: palette.primary.main },
    '&.Mui-focusVisible': { outline: `2px solid ${palette.primary.main}` },
  };
}

/**
 * The animation belongs to the shown state, not to the bubble as such. It therefore starts again
 * whenever an example becomes the current one; otherwise it would run once, on mounting, unseen
 * for the hidden examples.
 */
function bubbleSx({ palette }: Theme): CSSObject {
  return {
    width: 'fit-content',
    padding: '7px 12px',
    borderRadius: '12px 12px 12px 4px',
    fontSize: '13px',
    backgroundColor: alpha(palette.primary.main, 0.12),
    '&[data-shown="true"]': { animation: `${rise} 260ms ease`, ...stillForm() },
  };
}

/**
 * The basic look is that of a finished step, so 'done' has no selector. 'running' recolours the
 * dot and lets it pulse, and 'waiting' takes away border and background. The border turns
 * transparent instead of being removed, which keeps the step's size and stops the row from
 * shifting.
 */
function stepSx({ palette, custom }: Theme): CSSObject {
  return {
    display: 'flex',
    alignItems: 'center',
    gap: '6px',
    padding: '3px 8px',
    border: `1px solid ${palette.divider}`,
    borderRadius: '8px',
    fontSize: '12px',
    backgroundColor: custom.surface.inset,
    transition: 'color 200ms ease, border-color 200ms ease, background-color 200ms ease',
    '&::before': {
      content: '""',
      width: '6px',
      height: '6px',
      borderRadius: '50%',
      backgroundColor: palette.success.main,
      transition: 'background-color 200ms ease',
    },
    '&[data-step="running"]::before': {
      backgroundColor: palette.primary.main,
      animation: `${pulse} 1s ease-in-out infinite`,
      ...stillForm(),
    },
    '&[data-step="waiting"]': {
      color: palette.text.disabled,
      borderColor: 'transparent',
      backgroundColor: 'transparent',
      '&::before': { backgroundColor: palette.action.disabled },
    },
  };
}
