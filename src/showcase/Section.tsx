/*
 * Frames a group of samples with a heading and a wrapping flex row. The pane is drawn at opacity
 * 0.8 when the theme lies on a wallpaper and at 1 otherwise.
 */
import Box from '@mui/material/Box';
import type { SxProps, Theme } from '@mui/material/styles';
import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';
import { paneSurfaceSx } from '../theme/panes';
import { sxList } from '../ui/styles/sxList';

interface SectionProps {
  readonly title: string;
  /**
   * Applies to the row around the children, not to the pane. It comes after the defaults and so
   * overrides them: { display: 'block' } turns the flex row off.
   */
  readonly sx?: SxProps<Theme>;
  readonly children: ReactNode;
}

/** Samples on a pane, as controls mostly lie on one. */
export function Section({ title, sx, children }: SectionProps) {
  return (
    <Box
      component="section"
      data-section={title}
      sx={[
        (theme) => paneSurfaceSx(theme, theme.custom.onWallpaper ? 0.8 : 1),
        { padding: '16px 20px 20px', marginBottom: '16px' },
      ]}
    >
      <Typography variant="h6" sx={{ fontSize: '15px', marginBottom: '12px' }}>
        {title}
      </Typography>
      <Box sx={[{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: '14px' }, ...sxList(sx)]}>
        {children}
      </Box>
    </Box>
  );
}
