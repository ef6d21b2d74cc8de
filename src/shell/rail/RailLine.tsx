/*
 * Draws a thin line that a flex column can't squeeze.
 */
import Divider from '@mui/material/Divider';

export function RailLine({ width = 32 }: { readonly width?: number }) {
  return <Divider sx={{ flex: 'none', width: `${width}px` }} />;
}
