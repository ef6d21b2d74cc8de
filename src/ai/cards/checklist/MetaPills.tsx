/*
 * Provides small rounded labels and a wrapping row for them, built so that callers can pass blank
 * values without checking first.
 */
import Box from '@mui/material/Box';
import { alpha } from '@mui/material/styles';
import type { ReactNode } from 'react';

interface MetaPillProps {
  readonly tone?: 'error' | 'warning';
  readonly children: ReactNode;
}

/**
 * Any falsy child, 0 included, draws nothing at all.
 */
export function MetaPill({ tone, children }: MetaPillProps) {
  if (!children) return null;
  return (
    <Box
      component="span"
      sx={({ palette }) => ({
        padding: '0 6px',
        borderRadius: '6px',
        fontSize: '11.5px',
        lineHeight: '19px',
        color: tone ? palette[tone].main : palette.text.secondary,
        backgroundColor: tone ? alpha(palette[tone].main, 0.12) : palette.action.selected,
      })}
    >
      {children}
    </Box>
  );
}

/** A row that is gone while it has none. */
export function MetaPills({ children }: Pick<MetaPillProps, 'children'>) {
  // The :empty rule works because a blank MetaPill adds no DOM node; a wrapper around each pill
  // would break it.
  return (
    <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: '4px', '&:empty': { display: 'none' } }}>
      {children}
    </Box>
  );
}
