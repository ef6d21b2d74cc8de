/*
 * Prints one mixed Chinese and Latin line in each listed typography variant, with the variant's
 * name beside it on the same baseline.
 */
import Box from '@mui/material/Box';
import Typography from '@mui/material/Typography';
import { Section } from './Section';

/**
 * The const assertion keeps the literal types, which the variant prop requires.
 */
const VARIANTS = ['h1', 'h2', 'h3', 'h4', 'h5', 'h6', 'body1', 'body2', 'button', 'caption'] as const;

export function TextSamples() {
  // Block display replaces the section's flex row, so that each variant gets a line to itself.
  return (
    <Section title="Text" sx={{ display: 'block' }}>
      {VARIANTS.map((variant) => (
        <Box key={variant} sx={{ display: 'flex', alignItems: 'baseline', gap: '20px' }}>
          <Box sx={{ width: '64px', fontSize: '11px', color: 'text.secondary' }}>{variant}</Box>
          <Typography variant={variant} noWrap>
            把想法留在手边 Keep your thinking at hand 0123
          </Typography>
        </Box>
      ))}
    </Section>
  );
}
