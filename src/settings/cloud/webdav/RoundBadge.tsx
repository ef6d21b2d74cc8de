import Avatar from '@mui/material/Avatar';
import { alpha } from '@mui/material/styles';
import type { ReactNode } from 'react';

/** A letter or an icon on a tint of the theme's colour. */
export function RoundBadge({ size, children }: { readonly size: number; readonly children: ReactNode }) {
  return (
    <Avatar
      aria-hidden
      sx={({ palette }) => ({
        width: size,
        height: size,
        fontSize: '16px',
        fontWeight: 600,
        color: palette.iconAccent,
        backgroundColor: alpha(palette.primary.main, 0.12),
      })}
    >
      {children}
    </Avatar>
  );
}
