/*
 * Lays out the words of a tour card from one `step`, below a line with the skip button. A step
 * with `features` gets tiles under its text and a smaller title; any other gets the sketch above
 * its title. A `note`, if there is one, comes last.
 */
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Typography from '@mui/material/Typography';
import { FeatureTiles } from './FeatureTiles';
import { Sketch } from './Sketch';
import type { TourStep } from './steps';
import { useTourColors } from './tourColors';

/**
 * Fixed ids, not made for each instance, so only one card may be in the page at a time.
 */
export const TITLE_ID = 'zezar-tour-title';
export const DESCRIPTION_ID = 'zezar-tour-description';

/** What a card says. */
export function StepContent({ step, onSkip }: { readonly step: TourStep; readonly onSkip: () => void }) {
  const { accent, marker } = useTourColors();
  // `canvas` may be missing from a step, and `=== true` makes that a plain false for `ofCanvas`.
  return (
    <>
      <Box sx={{ display: 'flex', alignItems: 'center', justifyContent: 'space-between' }}>
        <Typography sx={{ fontSize: '11px', fontWeight: 600, letterSpacing: '0.14em', color: accent }}>
          ZEZAR / 初次见面
        </Typography>
        <Button
          size="small"
          onClick={onSkip}
          sx={{ minWidth: 0, marginRight: '-5px', color: 'text.secondary' }}
        >
          跳过
        </Button>
      </Box>
      {!step.features && <Sketch />}
      <Typography id={TITLE_ID} component="h2" sx={{ ...titleSx, fontSize: step.features ? '19px' : '23px' }}>
        {step.title}
      </Typography>
      <Typography id={DESCRIPTION_ID} sx={{ fontSize: '14px', lineHeight: 1.75, color: 'text.secondary' }}>
        {step.text}
      </Typography>
      {step.features && <FeatureTiles ofCanvas={step.canvas === true} />}
      {step.note && (
        <Typography
          sx={{
            ...noteSx,
            backgroundImage: `linear-gradient(transparent 55%, ${marker} 55% 90%, transparent 90%)`,
          }}
        >
          {step.note}
        </Typography>
      )}
    </>
  );
}

/**
 * Has no font size, as that depends on the step: 19px beside tiles, 23px otherwise.
 */
const titleSx = { margin: '8px 0', fontWeight: 700, lineHeight: 1.35 } as const;

/**
 * The component adds the gradient, because `marker` comes from a hook. It colours the band from
 * 55% to 90% of the height, like a marker's stroke behind the words, and `fit-content` keeps that
 * band as wide as the text.
 */
const noteSx = {
  width: 'fit-content',
  marginTop: '14px',
  padding: '0 4px',
  fontFamily: '"Kaiti SC", STKaiti, KaiTi, "LXGW WenKai", "AR PL UKai CN", cursive',
  fontSize: '16px',
  transform: 'rotate(-1.5deg)',
} as const;
