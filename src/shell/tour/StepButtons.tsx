/*
 * Shows the counter, the buttons and the progress bar of a tour card. It keeps no step itself:
 * `index` comes from the parent, and the buttons only report clicks. Each new `index` renames the
 * main button and brings the keyboard focus back to it.
 */
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Typography from '@mui/material/Typography';
import { useEffect, useRef } from 'react';
import { twoDigits } from '../../utils/time/clockTexts';
import { useTourColors } from './tourColors';

interface StepButtonsProps {
  /**
   * Counts from 0. Of 6 steps, index 2 is shown as the third and fills three segments.
   */
  readonly index: number;
  readonly count: number;
  readonly onBack: () => void;
  readonly onNext: () => void;
}

/** The foot of a card: how far the tour has come, and the ways on and back. */
export function StepButtons({ index, count, onBack, onNext }: StepButtonsProps) {
  const { accent, onAccent } = useTourColors();
  const mainButton = useRef<HTMLButtonElement>(null);
  // A step back to the first card removes the back button and the focus with it, so the focus is
  // set anew at each step. `preventScroll` keeps the page from moving.
  useEffect(() => mainButton.current?.focus({ preventScroll: true }), [index]);

  // The colours are set for hover too, as a contained button has a hover background of its own.
  const mainSx = {
    '&, &:hover': { background: accent, color: onAccent, boxShadow: 'none' },
    '&:hover': { filter: 'brightness(1.08)' },
    '&.Mui-focusVisible': { outlineColor: accent, outlineOffset: '2px' },
  };
  return (
    <>
      <Box
        sx={{ display: 'flex', alignItems: 'center', gap: '6px', marginTop: '20px', whiteSpace: 'nowrap' }}
      >
        <Typography sx={counterSx}>{`${twoDigits(index + 1)} / ${twoDigits(count)}`}</Typography>
        {index > 0 && (
          <Button onClick={onBack} sx={{ color: 'text.secondary' }}>
            上一步
          </Button>
        )}
        <Button ref={mainButton} variant="contained" onClick={onNext} sx={mainSx}>
          {nameMainButton(index, count)}
        </Button>
      </Box>
      <Box aria-hidden sx={{ display: 'flex', gap: '4px', marginTop: '16px' }}>
        {[...Array(count).keys()].map((segment) => (
          <Box key={segment} sx={{ ...segmentSx, backgroundColor: segment <= index ? accent : 'divider' }} />
        ))}
      </Box>
    </>
  );
}

/**
 * The first step is tested first, so a tour of a single card would say '带我看看', not '开始使用'.
 */
function nameMainButton(index: number, count: number): string {
  if (index === 0) return '带我看看';
  // Only the name changes on the last step. The click still calls `onNext`, so ending the tour is
  // up to the parent.
  return index === count - 1 ? '开始使用' : '下一步';
}

const counterSx = {
  flex: 1,
  fontSize: '12px',
  fontVariantNumeric: 'tabular-nums',
  color: 'text.secondary',
} as const;
/**
 * `flex: 1` shares the width equally among the segments, whatever their number.
 */
const segmentSx = {
  flex: 1,
  height: '3px',
  borderRadius: '2px',
  transition: 'background-color 200ms',
} as const;
