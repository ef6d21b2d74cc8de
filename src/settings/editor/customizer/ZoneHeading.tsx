/*
 * Draws the small heading with an icon that stands above a command zone or the context menu's
 * chips.
 */
import Typography from '@mui/material/Typography';
import type { AppIcon } from '../../../icons/createAppIcon';

/**
 * Renamed to `Icon` because JSX takes a lower-case tag for an HTML element.
 */
export function ZoneHeading({ icon: Icon, children }: { readonly icon: AppIcon; readonly children: string }) {
  return (
    <Typography
      component="h4"
      sx={{
        display: 'flex',
        alignItems: 'center',
        gap: '6px',
        margin: '20px 0 8px',
        fontSize: '13px',
        fontWeight: 600,
      }}
    >
      <Icon sx={{ fontSize: '16px', color: 'text.secondary' }} />
      {children}
    </Typography>
  );
}
