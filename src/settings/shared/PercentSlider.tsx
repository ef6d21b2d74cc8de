/*
 * Shows a slider over a fraction, with the value as a percentage beside it. The caller holds the
 * value: unless onChange passes it back in, the thumb doesn't follow.
 */
import Box from '@mui/material/Box';
import Slider from '@mui/material/Slider';
import { Caption } from './texts';

interface PercentSliderProps {
  /** A fraction: 0.5 reads 50%. */
  readonly value: number;
  /**
   * The limits and the step are fractions like the value, so a step of 0.05 moves by 5%.
   */
  readonly min: number;
  readonly max: number;
  readonly step: number;
  readonly label: string;
  readonly disabled?: boolean;
  /** Each value on the way. */
  readonly onChange: (value: number) => void;
  /** The value at which it was let go. */
  readonly onCommit: (value: number) => void;
}

export function PercentSlider({ label, onChange, onCommit, ...slider }: PercentSliderProps) {
  return (
    <Box sx={{ display: 'flex', alignItems: 'center', gap: '12px', width: '220px', maxWidth: '100%' }}>
      <Slider
        {...slider}
        size="small"
        shiftStep={0.1}
        aria-label={label}
        getAriaValueText={toPercent}
        onChange={(_event, value) => onChange(value)}
        onChangeCommitted={(_event, value) => onCommit(value)}
      />
      <Caption sx={{ flex: '0 0 36px', textAlign: 'right', fontVariantNumeric: 'tabular-nums' }}>
        {toPercent(slider.value)}
      </Caption>
    </Box>
  );
}

/**
 * Rounding hides the error of binary fractions: 0.29 * 100 is slightly less than 29 and still
 * reads 29%.
 */
function toPercent(fraction: number): string {
  return `${Math.round(fraction * 100)}%`;
}
