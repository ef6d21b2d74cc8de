import Box from '@mui/material/Box';
import { alpha } from '@mui/material/styles';
import type { ReactNode } from 'react';
import { ellipsisSx } from '../../ui/styles/ellipsisSx';

interface FrameBannerProps {
  readonly tone: 'warning' | 'info' | 'error';
  readonly text: string;
  readonly isOneLine?: boolean;
  /** Its buttons. On a narrow card they go below the text. */
  readonly children: ReactNode;
}

/** What the page, and not the widget, has to say beside a frame. */
export function FrameBanner({ tone, text, isOneLine = false, children }: FrameBannerProps) {
  return (
    <Box
      role="alert"
      sx={[bannerSx, ({ palette }) => ({ backgroundColor: alpha(palette[tone].main, 0.11) })]}
    >
      <Box sx={[textSx, isOneLine && ellipsisSx]}>{text}</Box>
      {children}
    </Box>
  );
}

const bannerSx = {
  flex: 'none',
  display: 'flex',
  flexWrap: 'wrap',
  alignItems: 'center',
  justifyContent: 'flex-end',
  gap: '2px 6px',
  padding: '6px 8px 6px 12px',
  borderRadius: '10px',
  color: 'text.primary',
  fontSize: '13px',
  lineHeight: 1.55,
  whiteSpace: 'normal',
} as const;

const textSx = { flex: '1 1 220px', minWidth: 0, padding: '3px 0', overflowWrap: 'anywhere' } as const;
