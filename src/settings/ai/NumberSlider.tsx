/*
 * Draws a labelled slider with its current number in the heading and an optional caption below. It
 * is controlled: the number comes from the parent and each movement is reported through onChange,
 * so nothing changes until the parent passes the new value back. A companion function makes the
 * labels for the scale.
 */
import Box from '@mui/material/Box';
import Slider, { type SliderProps } from '@mui/material/Slider';
import Typography from '@mui/material/Typography';
import { Caption } from '../shared/texts';
import { fadedSx } from './sections';

interface NumberSliderProps extends Pick<SliderProps, 'min' | 'max' | 'step' | 'marks' | 'disabled'> {
  readonly label: string;
  /** Stands between the label and the number. */
  readonly colon: string;
  readonly value: number;
  /** Shown when what is stored is no number. */
  readonly fallback: number;
  readonly caption?: string;
  readonly onChange: (value: number) => void;
}

export function NumberSlider(props: NumberSliderProps) {
  // Whatever is left after taking out the component's own props goes straight to the Material UI
  // slider: min, max, step, marks and disabled.
  const { label, colon, value, fallback, caption, onChange, ...slider } = props;
  // Covers NaN and infinite values. The fallback is only displayed and is not reported through
  // onChange, so what is stored stays as it is until the slider is moved.
  const shown = Number.isFinite(value) ? value : fallback;
  return (
    <Box sx={fadedSx(Boolean(slider.disabled))}>
      <Typography sx={{ fontSize: '13px', fontVariantNumeric: 'tabular-nums' }}>
        {`${label}${colon}${shown}`}
      </Typography>
      <Box sx={{ paddingX: '12px', '& .MuiSlider-markLabel': { fontSize: '11px' } }}>
        <Slider
          {...slider}
          size="small"
          aria-label={label}
          value={shown}
          onChange={(_event, next) => onChange(next)}
        />
      </Box>
      {caption && <Caption component="p">{caption}</Caption>}
    </Box>
  );
}

export function numberMarks(...values: readonly number[]) {
  // Shortens thousands: 100 stays "100", 32000 becomes "32K", and 1500 would give "1.5K".
  return values.map((value) => ({ value, label: value < 1000 ? `${value}` : `${value / 1000}K` }));
}
